import { computed } from 'vue'
import { minutesText, timeToTimestamp } from '@/core/dates'
import type { OrderName } from '@/core/order-stages'
import { useHold } from '@/ui/page/server-clock'
import type { OrderState } from './OrderCard.vue'
import { usePaymentState, type PaymentState } from './payment-state'
import { sumWord } from './sum-word'

/** An order at a venue, as its list has it. */
export interface VenueOrder {
  id: number
  ordertype: number
  order_no: string
  status: string | number
  date?: string
  dateinfo?: { time: string; info: string }[]
  title?: string
  total: string
  createtime: string
}

/** Whether an order is for fields of the venue; all others are for tickets. */
export const isFieldOrder = ({ ordertype }: VenueOrder) => Number(ordertype) === 2

/** Orders for fields and for tickets are numbered apart. */
export const keyOfOrder = ({ ordertype, id }: VenueOrder) => `${ordertype}-${id}`

/** As payments name it. */
export const nameOfOrder = (isField: boolean, id: number | string) => `${isField ? 'field' : 'ticket'}:${id}` as const

/** `head` heads the page of an order that can't be used. */
export const venueStates: Record<string, OrderState & { head?: string }> = {
  0: { text: '未付款', look: 'hot', head: '等待支付' },
  1: { text: '待消费' },
  2: { text: '已完成', look: 'over' },
  3: { text: '已过期', look: 'over', head: '订单已过期' },
  4: { text: '已退款', look: 'over', head: '订单已退款' },
  5: { text: '已取消', look: 'over', head: '订单已取消' },
  6: { text: '已关闭', look: 'over', head: '订单已关闭' },
}

const [UNPAID, USABLE, USED, CLOSED] = [0, 1, 2, 6]

/** For so many seconds an order waits to be paid. */
export const HOLD_SECONDS = 300

export const closingText = (left: number) => `剩${minutesText(left)}自动关闭`

/** How long an order still waits to be paid, its state, closed once that is over, and what is to be said of its payment. */
export function useVenueOrder(
  order: () => { status: string | number; createtime: string } | undefined,
  name?: OrderName,
) {
  const left = useHold(() => {
    const shown = order()
    return shown ? timeToTimestamp(shown.createtime) + HOLD_SECONDS * 1000 : Infinity
  })
  const status = computed(() => {
    const status = Number(order()?.status)
    return status || left.value ? status : CLOSED
  })
  const is = (state: number) => computed(() => status.value === state)
  const paymentState = usePaymentState()
  const payment = computed(() => name && paymentState(name, order()?.status))
  return { left, status, isUnpaid: is(UNPAID), isUsable: is(USABLE), isUsed: is(USED), payment }
}

interface Payment {
  status: string | number
  order_no: string
  mobile: string
  use_time: string
  pay_status: string | number
  pay_time: string
  createtime: string
  num: number
}
/** What its page tells of the payment. */
export const paymentFacts = (
  order: Payment,
  { sum, isUsed, isTicket, payment }: Record<'isUsed' | 'isTicket', boolean> & { sum: string; payment?: PaymentState },
) =>
  [
    ['订 单 号：', order.order_no],
    ['手 机 号：', order.mobile],
    ['消费时间：', isUsed && order.use_time],
    ['付款时间：', Number(order.pay_status) === 1 && order.pay_time],
    ['下单时间：', order.createtime],
    ['数 量：', isTicket && order.num],
    [`${[...sumWord('venue', order.status, payment)].join(' ')}：`, sum],
  ] as const

/** 25.00 reads 25. */
export const plainSum = (sum: string | number) => String(sum ?? '').replace('.00', '')

/** What the cashier must know of an order. */
export const toCashier = ({ id, order_no }: { id: number; order_no: string }, isField: boolean) => ({
  data: JSON.stringify({ order_id: id, order_no }),
  type: isField ? 2 : 1,
})

/** A time at a field, counted from 0, as the servers keep it with an order. */
export const fieldTimeBlank = { field_index: 0, start_time: '', end_time: '' }
export const timeAtField = ({ field_index, start_time, end_time }: typeof fieldTimeBlank) => ({
  field: `${Number(field_index) + 1}号场地`,
  time: [start_time, end_time].filter(Boolean).join('-'),
})
