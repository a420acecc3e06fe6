// @vitest-environment node
import { afterEach, expect, it, vi } from 'vitest'
import { app } from './app'

const ask = async (who: string, method: 'GET' | 'POST', path: string, fields: Record<string, unknown> = {}) => {
  const headers = { token: `sample-${who}`, 'content-type': 'application/json' }
  const query = new URLSearchParams(fields as Record<string, string>).toString()
  const response =
    method === 'GET'
      ? await app.request(`/api/fenwshop/${path}?${query}`, { headers })
      : await app.request(`/api/fenwshop/${path}`, { method, headers, body: JSON.stringify(fields) })
  return response.json()
}
const stockOf = async (goods: number, sku: number) => {
  const { data } = await ask('lu', 'GET', 'product/goods', { id: goods })
  return data.sku.find(({ id }: { id: number }) => id === sku).stock
}
const request = (shop: number, goods: number, sku: number, number: number, coupon = 0) => ({
  shop_id: shop,
  coupon_id: coupon,
  products: [{ goods_id: goods, sku_id: sku, number, price: '0.01' }],
})
const order = async (who: string, lists: object[], delivery_method = 1) => {
  const { data } = await ask(who, 'GET', 'address/getaddress')
  return ask(who, 'POST', 'order/addOrder', { order: { lists, address_id: data.data[0].id, delivery_method } })
}

it('accepts one payment for the orders from two shops, and reduces the stock only once', async () => {
  const before = await stockOf(8, 801)
  const { data: coupons } = await ask('qing', 'GET', 'coupon/getMyList', { state: 1 })
  const coupon = coupons.data.find(({ price }: { price: string }) => price === '40.00').id
  const { data: orders } = await order('qing', [request(1, 1, 101, 1, coupon), request(2, 16, 1602, 2)])
  // The price in the order request is ignored. The second shop charges 8 for the parcel.
  expect(orders.map(({ price }: { price: string }) => price)).toEqual(['389.00', '106.00'])
  expect((await order('qing', [request(1, 1, 101, 1, coupon)])).msg).toBe('优惠券不可用')

  const ids = orders.map(({ order_id }: { order_id: number }) => order_id)
  const { data: text } = await ask('qing', 'POST', 'pay/payment', { order_id: ids })
  expect(text).toContain('total_amount=495.00')
  const paid = () => app.request('/pay/done', { method: 'POST', body: JSON.stringify({ order: text }) })
  await paid()
  await paid()
  expect((await ask('qing', 'GET', 'order/getOrderInfo', { id: ids[0] })).data.state).toBe(2)
  expect(await stockOf(1, 101)).toBe(85)
  expect(await stockOf(8, 801)).toBe(before)
  expect((await ask('qing', 'POST', 'pay/payment', { order_id: ids })).success).toBe(false)
  expect((await ask('zhe', 'GET', 'order/getOrderInfo', { id: ids[0] })).msg).toBe('订单不存在')
})

afterEach(() => void vi.useRealTimers())

it('ships a paid order after a few minutes, or prepares it for pickup', async () => {
  const made = [await order('zhe', [request(1, 8, 801, 1)]), await order('zhe', [request(1, 8, 801, 1)], 2)]
  const ids = made.map(({ data }) => data[0].order_id)
  const { data: text } = await ask('zhe', 'POST', 'pay/payment', { order_id: ids })
  await app.request('/pay/done', { method: 'POST', body: JSON.stringify({ order: text }) })
  const infos = () => Promise.all(ids.map(id => ask('zhe', 'GET', 'order/getOrderInfo', { id })))
  expect((await infos()).map(({ data }) => data.state)).toEqual([2, 2])

  vi.useFakeTimers({ toFake: ['Date'], now: Date.now() + 180_000 })
  expect((await infos()).map(({ data }) => [data.state, data.logistics.status])).toEqual([
    [3, '揽收'],
    [3, ''],
  ])
  expect((await ask('zhe', 'POST', 'order/getLogistics', { id: ids[1] })).msg).toBe('商品已备好，请到门店自提')
})

it.each([
  ['part of the price', '10.00', 2, 0],
  ['the full price', '59.00', 5, 1],
])('only a refund of the full price closes an order and restocks the goods: %s', async (_, money, state, pieces) => {
  const { data } = await order('zhe', [request(1, 8, 801, 1)])
  const { order_id } = data[0]
  const { data: text } = await ask('zhe', 'POST', 'pay/payment', { order_id })
  await app.request('/pay/done', { method: 'POST', body: JSON.stringify({ order: text }) })
  const before = await stockOf(8, 801)
  const info = async () => (await ask('zhe', 'GET', 'order/getOrderInfo', { id: order_id })).data
  const [{ id: goods }] = (await info()).goods
  const terms = { order_id, goods, money, expressType: 0, type: 0, reason: 1 }
  const { data: id } = await ask('zhe', 'POST', 'refund/addApply', terms)
  // The shop replies to the request for a refund when the buyer opens it for the second time.
  for (const _ of [1, 2]) await ask('zhe', 'GET', 'refund/getRefundInfo', { id })
  expect([(await info()).state, (await stockOf(8, 801)) - before]).toEqual([state, pieces])
})

it.each([
  ['goods that are sold out', [request(2, 16, 1601, 1)], 1, '运动水壶 700ml已售罄'],
  ['more pieces than there are in stock', [request(1, 3, 301, 9)], 1, '夜跑反光跑鞋仅剩 4 件'],
  ['pickup of goods that can only be shipped', [request(3, 20, 2001, 1)], 2, '七号训练篮球不支持门店自提'],
])('refuses an order for %s', async (_, lists, way, words) => {
  expect((await order('zhe', lists, way)).msg).toBe(words)
})
