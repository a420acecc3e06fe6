import { shop } from '@/core/api/shop'
import type { Decimal } from '@/core/values/decimal'
import { Refusal } from '@/core/api/failures'
import { fetchOrderStage } from '@/core/orders/order-stages'
import { paymentFor } from '@/core/orders/payments'
import { parseRecord } from '@/core/api/records'
import { readRecord, type Page } from '@/platform/pages'
import { blankPointsOrder } from '../order/points-orders'

export interface Owed {
  order_id: number | string
  order_no: string
  price: Decimal
  /** Price in points. Only orders from the points mall have it. */
  branch?: Decimal
}

/**
 * Reads from the page's address which orders are to be paid. Only the servers say what they cost: links can be forged.
 */
export function readOwedOrders(query: Page['query']) {
  const data = readRecord<Partial<Owed>[]>(query.data)
  const named = Array.isArray(data) ? data : [{ order_id: query.order_id }]
  const ids = named.map(({ order_id = '' }) => order_id)
  /** Orders from the points mall always have `branch`, even if they cost only money. */
  const isRedemption = named[0]?.branch !== undefined
  const nameOf = (id: number | string) => `${isRedemption ? 'points' : 'shop'}:${id}` as const

  /** Loads the orders that are still unpaid; an empty list if all are paid. Throws if all were closed. */
  async function owed() {
    const stages = await Promise.all(ids.map(id => fetchOrderStage(nameOf(id))))
    const unpaid = ids.filter((_, at) => stages[at] === 'unpaid')
    if (!unpaid.length && !stages.includes('done')) {
      const isPaid = ids.some(id => paymentFor(nameOf(id))?.word === 'paid')
      throw new Refusal(isPaid ? '已付款，订单已关闭，钱会退回' : '订单已关闭')
    }
    const orders = await Promise.all(unpaid.map(isRedemption ? askRedemption : askOrder))
    // An order without a price can't be paid.
    if (orders.some(({ price }) => price === '' || !(Number(price) >= 0)))
      throw new Refusal('没有拿到订单金额，请稍后再试')
    return orders
  }
  return { isRedemption, owed, nameOf }
}

async function askOrder(order_id: number | string): Promise<Owed> {
  const { order_no, price } = parseRecord(await shop.orderSum({ order_id }), { order_no: '', price: '' as Decimal })
  return { order_id, order_no, price }
}

async function askRedemption(id: number | string): Promise<Owed> {
  const { order_id: order_no, order_goods } = parseRecord(await shop.redemption({ id }), blankPointsOrder)
  const { money: price = '', score: branch = 0 } = order_goods[0] ?? {}
  return { order_id: id, order_no, price, branch }
}
