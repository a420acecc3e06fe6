import { refuse } from '../../refusal'
import { dayOf, minutesAfter } from '../dates'
import { recordsOfPeople } from '../records'
import { orderText } from './payments'
import { balanceOf, addTransaction } from '../people/points'

/** What a person has to pay, or has paid. What they ordered is in the record that holds this order. */
export interface Order {
  id: number
  /** The order number that users see. */
  number: string
  person: number
  title: string
  yuan: number
  /** Points that the order costs, besides the money. */
  points: number
  state: 'unpaid' | 'paid' | 'used' | 'cancelled' | 'refunded'
  created: Date
  /** If the order isn't paid by this time, it is closed. */
  due: Date
  /** The order can be used until this time. */
  until?: Date
  paid?: Date
  used?: Date
}

export type OrderState = Order['state'] | 'closed' | 'expired'

/** The current state: unpaid orders are closed after some time, and unused ones expire. */
export function stateOf({ state, due, until }: Order): OrderState {
  const now = new Date()
  if (state === 'unpaid' && due <= now) return 'closed'
  return state === 'paid' && until && until <= now ? 'expired' : state
}

/** Whether the order still reserves its place, slot or ticket. */
export const isHeld = (order: Order) => ['unpaid', 'paid', 'used', 'expired'].includes(stateOf(order))

/** All orders that were ever placed. */
const orders = recordsOfPeople<Order>({ outliveAccount: true })

let lastId = 1000

type Wanted = Pick<Order, 'person' | 'title' | 'yuan' | 'until'> & {
  points?: number
  minutes: number
  created?: Date
  /** Whether the order stays unpaid until the user pays it in a separate step, even if it costs only points. */
  waits?: boolean
}

/** Places an order. If it costs no money, it is paid at once, unless `waits` is set. */
export function placeOrder({ minutes, points = 0, created = new Date(), waits, ...wanted }: Wanted): Order {
  if (points > balanceOf(wanted.person, 'points')) refuse('积分不足')
  const id = ++lastId
  const order: Order = {
    ...wanted,
    id,
    number: dayOf(created).replaceAll('-', '') + String(id).padStart(8, '0'),
    points,
    state: 'unpaid',
    created,
    due: minutesAfter(created, minutes),
  }
  orders.push(order)
  if (!order.yuan && !waits) markOrderPaid(order, created)
  return order
}

/** Returns the text with which a payment app pays the order. */
export function payText(order: Order) {
  if (stateOf(order) !== 'unpaid') refuse(order.paid ? '订单已支付' : '订单已关闭')
  if (order.points > balanceOf(order.person, 'points')) refuse('积分不足')
  return orderText(order.title, order.yuan, () => markOrderPaid(order))
}

/**
 * Marks an order as paid. If the payment comes too late, or the user has too few points by now, the money is refunded.
 */
export function markOrderPaid(order: Order, at = new Date()) {
  const isPaidTwice = ['paid', 'used'].includes(order.state)
  if (isPaidTwice) return
  const isGood = order.state === 'unpaid' && order.due > at && order.points <= balanceOf(order.person, 'points')
  order.paid = at
  order.state = isGood ? 'paid' : 'refunded'
  if (isGood) addTransaction(order.person, 'points', -order.points, order.title, at)
}

export function cancelOrder(order: Order) {
  if (order.state !== 'unpaid') refuse('订单已支付，无法取消')
  order.state = 'cancelled'
}

export function refundOrder(order: Order) {
  if (stateOf(order) !== 'paid') refuse('订单当前状态不可退款')
  order.state = 'refunded'
  addTransaction(order.person, 'points', order.points, `退回：${order.title}`)
}

export function useOrder(order: Order) {
  if (stateOf(order) !== 'paid') refuse(order.used ? '二维码已使用' : '订单当前不可使用')
  order.state = 'used'
  order.used = new Date()
}
