import { expect, it, vi } from 'vitest'
import { setPaymentStatus } from '@/core/orders/payments'
import { emptyAddress } from '@/core/shop/addresses'
import { HttpFailure, request } from '@/platform/http'
import { payWithPoints, useRedeeming } from './redeeming'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))
vi.mock('@/core/api/phone-clock', () => ({ fetchPhoneClockLeadMs: async () => 0 }))
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  usePage: () => ({ route: { path: 'pages/shops/redeemIntegral' } }),
  useDraft: (start: object) => start,
  hasUserLeft: () => false,
}))

/** Fakes the points mall, with goods at this price in yuan. */
function mall(money: number) {
  const orders: { id: number; status: number; createtime: number; order_goods: object[] }[] = []
  const answer = (path: string) => {
    if (path === 'orderList') return { data: orders.toReversed() }
    if (path === 'orderDetail') return orders.at(-1)
    if (path === 'pay') return void (orders.at(-1)!.status = 1)
    if (path === 'saveAddress') return moveOrder()
    const order_goods = [{ goods_id: 4, score: 600, money: String(money) }]
    orders.push({ id: orders.length + 1, status: 0, createtime: Date.now() / 1000, order_goods })
    return { orderid: orders.length }
  }
  const moveOrder = vi.fn()
  const network = { isLost: false }
  vi.mocked(request).mockImplementation(async ({ url }) => {
    const path = url.split('/').at(-1)!
    const data = answer(path)
    if (path === 'pay' && network.isLost) throw new HttpFailure('request:fail 网络连接超时')
    return { statusCode: 200, header: {}, data: { code: 1, data } }
  })
  const redeem = (address = '') => useRedeeming(4)({ ...emptyAddress, id: 1, address }, { scoreprice: 600, money })
  return { orders, network, redeem, moveOrder }
}

it('does not take points twice if the reply to their payment gets lost and the page is opened anew', async () => {
  const { network, redeem } = mall(0)
  network.isLost = true
  expect(await redeem()).toMatchObject({ order_id: '1', isDone: false })
  await expect(payWithPoints('1')).rejects.toThrow('超时')
  network.isLost = false
  expect(await redeem()).toMatchObject({ order_id: '1', isDone: true })
  // Then the user wants a second one.
  expect(await redeem()).toMatchObject({ order_id: '2', isDone: false })
  await payWithPoints('2')
  expect(await redeem()).toMatchObject({ order_id: '3', isDone: false })
})

it.each([
  ['sends goods to another address', 1, 1],
  ['doesn’t change the address of goods that were sent', 2, 0],
])('%s if the user chooses one after the reply to the payment got lost', async (_, status, moves) => {
  const { orders, network, redeem, moveOrder } = mall(0)
  network.isLost = true
  await redeem()
  await expect(payWithPoints('1')).rejects.toThrow('超时')
  orders[0]!.status = status
  expect(await redeem('江岸大厦9层')).toMatchObject({ order_id: '1', isDone: true })
  expect(moveOrder).toHaveBeenCalledTimes(moves)
})

it('orders goods that cost money a second time, although the phone closed the app during the first payment', async () => {
  const { orders, redeem } = mall(19)
  await redeem()
  setPaymentStatus(['points:1'], 'open')
  orders[0]!.status = 1
  expect(await redeem()).toMatchObject({ order_id: '2', isDone: false })
})
