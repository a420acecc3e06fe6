import { beforeEach, expect, it, vi } from 'vitest'
import { request } from '@/platform/http'
import { writeStorage } from '@/platform/storage'
import { startSession } from '../session/session'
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
const signIn = (id: number) => startSession({ id }, `of ${id}`)

beforeEach(() => {
  signIn(1)
  cart.empty()
})

it('adds goods to the cart only up to the number in stock', () => {
  cart.add(goods(1, '甲'))
  cart.add(goods(1, '甲', { number: 2 }))
  cart.add(goods(1, '甲', { number: 2 }))
  cart.add(goods(1, '甲', { delivery_method: 2 }))
  expect(cart.list[0].products.map(({ number, sum }) => [number, sum])).toEqual([
    [1, 12.5],
    [3, 37.5],
  ])
})

it("doesn't let the user order goods from two shops at once", () => {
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
  cart.operate = true
  cart.choose(cart.list[0].products.find(isSoldOut)!)
  expect(cart.allnum).toBe(2)
  cart.operate = false
  expect(cart.settlement()).toHaveLength(1)
})

it('lists goods of one shop together, even if the shop was renamed after the first of them was added', () => {
  cart.add(goods(1, '甲', { shop_id: 7 }))
  cart.add(goods(2, '甲旗舰店', { shop_id: 7 }))
  cart.choose(cart.list[0].products[1])
  expect(cart.list.map(({ shop_name, locked }) => [shop_name, locked])).toEqual([['甲旗舰店', false]])
})

it('after an order, removes exactly the ordered goods from the cart', () => {
  cart.add(goods(1, '甲'))
  cart.add(goods(2, '甲'))
  cart.add(goods(2, '甲', { delivery_method: 2 }))
  cart.choose(cart.list[0].products[0])
  const ordered = cart.settlement()
  cart.cartchoose()
  cart.del(ordered)
  expect(cart.list[0].products.map(({ goods_id, delivery_method = 1 }) => [goods_id, delivery_method])).toEqual([
    [2, 1],
    [1, 1],
  ])
})

it('marks goods in the cart that the shop no longer sells', async () => {
  cart.add(goods(1, '甲'))
  cart.add(goods(2, '甲'))
  vi.mocked(request).mockImplementation(async ({ data }) => {
    const isGone = (data as { data: { goods_id: number }[] }).data.some(({ goods_id }) => goods_id === 1)
    const unpriced = { id: 2, sku: { id: 20, price: null } }
    const products = [unpriced, { id: 2, sku: { id: 20, price: '13.00', stock: 3 } }]
    return { statusCode: 200, header: {}, data: { success: !isGone, data: { orderData: { lists: [{ products }] } } } }
  })
  cart.renew()
  await vi.waitFor(() => expect(cart.list[0].products.map(isSoldOut)).toEqual([false, true]))
  expect(cart.list[0].products[0]).toMatchObject({ sum: 13, before: '12.50' })
})

it('updates the cart when the stock or the price of goods changes', async () => {
  const answer = (sku?: object) =>
    vi.mocked(request).mockImplementation(async ({ data }) => {
      const asked = (data as { data: { goods_id: number }[] }).data.map(({ goods_id }) => goods_id)
      const products = asked.map(id => ({ id, sku: { id: id * 10, price: '12.50', ...sku } }))
      const success = !!sku || !asked.includes(1)
      return { statusCode: 200, header: {}, data: { success, data: { orderData: { lists: [{ products }] } } } }
    })
  const first = () => cart.list[0].products[1]
  const renewed = async (sku: object | undefined, wanted: object) => {
    answer(sku)
    cart.renew()
    await vi.waitFor(() => expect({ ...first(), isSoldOut: isSoldOut(first()) }).toMatchObject(wanted))
  }
  cart.add(goods(1, '甲', { number: 3 }))
  cart.add(goods(2, '甲'))

  await renewed(undefined, { isSoldOut: true, number: 3 })
  await renewed({}, { isSoldOut: false, number: 3 })
  await renewed({ stock: 2 }, { number: 2, sum: 25, wanted: 3 })
  await renewed({ stock: 9 }, { number: 2, wanted: undefined })
  await renewed({ price: '13.00', stock: null }, { isSoldOut: false, sum: 26 })
})

it("reports why goods can't be moved from the cart to the favourites", async () => {
  for (const id of [1, 2, 3]) cart.add(goods(id, '甲'))
  cart.cartchoose()
  vi.mocked(request).mockImplementation(async ({ data }) => {
    const isGone = (data as { id: number }).id === 2
    return { statusCode: 200, header: {}, data: { success: !isGone, msg: '商品已下架', data: true } }
  })
  await expect(cart.move()).rejects.toThrow('商品已下架')
  expect(cart.list[0].products.map(({ goods_id }) => goods_id)).toEqual([2])
})

it("doesn't lose goods that another tab has added", () => {
  cart.add(goods(1, '甲'))
  const [ours] = cart.list[0].products
  writeStorage('fenwshop:cart:1', [goods(2, '甲'), ours])
  cart.bcadd(ours)
  expect(cart.list[0].products.map(({ goods_id, number }) => [goods_id, number])).toEqual([
    [2, 1],
    [1, 2],
  ])
})

it('opens a damaged cart, and lets the user empty it', () => {
  writeStorage('fenwshop:cart:3', [null, 'x', {}, goods(4, '甲', { sku: { price: 5, difference: null } })])
  signIn(3)
  expect(cart.list[0].products).toMatchObject([{ goods_id: 4, sku: { difference: [] } }])
  cart.empty()
  expect(cart.cartnum).toBe(0)
})

it('stores a separate cart for each user', () => {
  cart.add(goods(1, '甲'))
  signIn(2)
  expect(cart.cartnum).toBe(0)
  cart.add(goods(2, '甲'))
  signIn(1)
  expect(cart.list[0].products[0].goods_id).toBe(1)
})
