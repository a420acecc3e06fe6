import { refuse } from '../../refusal'
import { dayOf, minutesAfter } from '../dates'
import { orderText } from './payments'
import { balanceOf, post } from '../people/points'

/** What somebody has to pay, or has paid. Whatever was ordered stands in the record that holds the order. */
export interface Order {
  id: number
  /** As it is read out to people. */
  number: string
  person: number
  title: string
  yuan: number
  /** Taken on top of the money. */
  points: number
  state: 'unpaid' | 'paid' | 'used' | 'cancelled' | 'refunded'
  created: Date
  /** Until then it waits to be paid. */
  due: Date
  /** Until then it can be used. */
  until?: Date
  paid?: Date
  used?: Date
}

export type OrderState = Order['state'] | 'closed' | 'expired'

/** As it is now: time closes what was not paid, and ends what was not used. */
export function stateOf({ state, due, until }: Order): OrderState {
  const now = new Date()
  if (state === 'unpaid' && due <= now) return 'closed'
  return state === 'paid' && until && until <= now ? 'expired' : state
}

/** Whether the place, slot or ticket is still theirs, and nobody else's. */
export const isHeld = (order: Order) => ['unpaid', 'paid', 'used', 'expired'].includes(stateOf(order))

/** All that were ever placed. */
export const orders: Order[] = []

let lastId = 1000

type Wanted = Pick<Order, 'person' | 'title' | 'yuan' | 'until'> & {
  points?: number
  minutes: number
  created?: Date
  /** It is to be paid in a step of its own, whatever it costs. */
  waits?: boolean
}

/** What costs no money is paid at once. */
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
  if (!order.yuan && !waits) pay(order, created)
  return order
}

/** The order as a payment app takes it. */
export function payText(order: Order) {
  if (stateOf(order) !== 'unpaid') refuse(order.paid ? '订单已支付' : '订单已关闭')
  if (order.points > balanceOf(order.person, 'points')) refuse('积分不足')
  return orderText(order.title, order.yuan, () => pay(order))
}

/** Money that comes too late, or when the points are gone, goes back. */
export function pay(order: Order, at = new Date()) {
  const isPaidTwice = ['paid', 'used'].includes(order.state)
  if (isPaidTwice) return
  const isGood = order.state === 'unpaid' && order.due > at && order.points <= balanceOf(order.person, 'points')
  order.paid = at
  order.state = isGood ? 'paid' : 'refunded'
  if (isGood) post(order.person, 'points', -order.points, order.title, at)
}

export function cancelOrder(order: Order) {
  if (order.state !== 'unpaid') refuse('订单已支付，无法取消')
  order.state = 'cancelled'
}

export function refundOrder(order: Order) {
  if (stateOf(order) !== 'paid') refuse('订单当前状态不可退款')
  order.state = 'refunded'
  post(order.person, 'points', order.points, `退回：${order.title}`)
}

export function useOrder(order: Order) {
  if (stateOf(order) !== 'paid') refuse(order.used ? '二维码已使用' : '订单当前不可使用')
  order.state = 'used'
  order.used = new Date()
}
