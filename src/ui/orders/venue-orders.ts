import { computed } from 'vue'
import { minutesText, timeToTimestamp } from '@/core/values/dates'
import type { OrderName } from '@/core/orders/order-stages'
import { usePaymentTimeLeft } from '@/ui/page/server-clock'
import type { OrderState } from './OrderCard.vue'
import { usePaymentState, type PaymentState } from './payment-state'
import { sumLabel } from './sum-label'

/** An order at a venue, as the list of orders contains it. */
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

/** Whether an order is for courts of the venue; all others are for tickets. */
export const isCourtOrder = ({ ordertype }: VenueOrder) => Number(ordertype) === 2

/** A unique key: an order for courts and one for tickets may have the same id. */
export const keyOfOrder = ({ ordertype, id }: VenueOrder) => `${ordertype}-${id}`

/** The name under which payments refer to an order. */
export const nameOfOrder = (isField: boolean, id: number | string) => `${isField ? 'field' : 'ticket'}:${id}` as const

/** By status: how an order is shown. `head` is the heading of the order's page if the order can't be used. */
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

/** An order that isn't paid within this time is closed. */
export const HOLD_SECONDS = 300

export const closingText = (left: number) => `剩${minutesText(left)}自动关闭`

/**
 * For an order: the seconds that are left to pay it, its status ("closed" once they are over), and the state of its
 * payment.
 */
export function useVenueOrder(
  order: () => { status: string | number; createtime: string } | undefined,
  name?: OrderName,
) {
  const left = usePaymentTimeLeft(() => {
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
/** What the page of an order says about its payment. */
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
    [`${[...sumLabel('venue', order.status, payment)].join(' ')}：`, sum],
  ] as const

/** Writes 25.00 as 25. */
export const plainSum = (sum: string | number) => String(sum ?? '').replace('.00', '')

/** The query for the page on which an order is paid. */
export const paymentPageQuery = ({ id, order_no }: { id: number; order_no: string }, isField: boolean) => ({
  data: JSON.stringify({ order_id: id, order_no }),
  type: isField ? 2 : 1,
})

/** A booked time at a court, as the servers store it with an order. `field_index` is 0 for the first court. */
export const courtTimeBlank = { field_index: 0, start_time: '', end_time: '' }
export const courtAndTime = ({ field_index, start_time, end_time }: typeof courtTimeBlank) => ({
  field: `${Number(field_index) + 1}号场地`,
  time: [start_time, end_time].filter(Boolean).join('-'),
})
