import { beforeEach, expect, it, vi } from 'vitest'
import { request } from '@/platform/http'
import { setSession } from '../session'
import { cart, isSoldOut } from './cart'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))

const goods = (goods_id: number, shop_name: string, more = {}) => ({
  shop_id: shop_name.length,
  shop_name,
  goods_id,
  title: '',
  image: '',
  sku: { id: goods_id * 10, price: '12.50', stock: 3, difference: [] },
  sku_id: goods_id * 10,
  number: 1,
  ...more,
})
const signIn = (id: number) => setSession('vuex_user', { id })

beforeEach(() => {
  signIn(1)
  cart.empty()
})

it('keeps one line for the same goods, and no more than there are', () => {
  cart.add(goods(1, '甲'))
  cart.add(goods(1, '甲', { number: 2 }))
  cart.add(goods(1, '甲', { number: 2 }))
  cart.add(goods(1, '甲', { delivery_method: 2 }))
  expect(cart.list[0].products.map(({ number, sum }) => [number, sum])).toEqual([
    [1, 12.5],
    [3, 37.5],
  ])
})

it('lets people tick the goods of one shop, or all', () => {
  cart.add(goods(1, '甲'))
  cart.add(goods(2, '乙乙'))
  cart.add(goods(3, '乙乙', { sku: { price: 9, stock: 0, difference: [] } }))
  const [second, first] = cart.list
  cart.choose(first.products[0])
  expect(cart.list.map(({ locked }) => locked)).toEqual([true, false])
  cart.del()
  expect(cart.list.map(({ locked }) => locked)).toEqual([false])

  cart.shopchoose(second)
  // What is sold out can't be ordered.
  expect([cart.allnum, cart.allsum, cart.status]).toEqual([1, 12.5, true])
})

it('drops what was ordered, whatever is ticked by then', () => {
  cart.add(goods(1, '甲'))
  cart.add(goods(2, '甲'))
  cart.choose(cart.list[0].products[1])
  const ordered = cart.settlement()
  cart.cartchoose()
  cart.del(ordered)
  expect(cart.list[0].products.map(({ goods_id }) => goods_id)).toEqual([2])
})

it('says which goods are sold no longer, though they are why all were refused', async () => {
  cart.add(goods(1, '甲'))
  cart.add(goods(2, '甲'))
  vi.mocked(request).mockImplementation(async ({ data }) => {
    const isGone = (data as { data: { goods_id: number }[] }).data.some(({ goods_id }) => goods_id === 1)
    const products = [{ id: 2, sku: { id: 20, price: '13.00', stock: 3 } }]
    return { statusCode: 200, header: {}, data: { success: !isGone, data: { orderData: { lists: [{ products }] } } } }
  })
  cart.renew()
  await vi.waitFor(() => expect(cart.list[0].products.map(isSoldOut)).toEqual([false, true]))
  expect(cart.list[0].products[0]).toMatchObject({ sum: 13, before: '12.50' })
})

it('belongs to one user', () => {
  cart.add(goods(1, '甲'))
  signIn(2)
  expect(cart.cartnum).toBe(0)
  cart.add(goods(2, '甲'))
  signIn(1)
  expect(cart.list[0].products[0].goods_id).toBe(1)
})
