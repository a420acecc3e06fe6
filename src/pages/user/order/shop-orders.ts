import type { Question } from '@/platform/dialogs'
import type { OrderState } from '@/ui/orders/OrderCard.vue'
import { timeLeftText } from './time-left-text'

/** One line of an order: goods of one kind. Amounts are text, and empty if the servers send none. */
const blankLine = {
  id: 0,
  goods_id: 0,
  image: '',
  title: '',
  /** The chosen options. */
  difference: '',
  price: '',
  number: 0 as number | string,
  actual_payment: '',
  discount_price: '',
  freight_price: '',
  refund_status: 0 as number | string,
  refund_id: 0,
}
export type OrderLine = typeof blankLine

interface Amounts {
  order_price: string
  freight_price: string
  discount_price: string
  price: string
  actual_payment: string
  pay_no: string
}

const amounts: Amounts = {
  order_price: '',
  freight_price: '',
  discount_price: '',
  price: '',
  actual_payment: '',
  pay_no: '',
}

export const blankOrder = {
  id: 0,
  order_no: '',
  state: 0 as number | string,
  shop_id: 0,
  shop: { shopname: '' },
  /** 2 if the goods are picked up at the shop. */
  delivery_method: 1 as number | string,
  freight_type: 1 as number | string,
  address: {} as Partial<Record<'name' | 'mobile' | 'address' | 'address_name' | 'location', string>>,
  logistics: {} as Partial<Record<'status' | 'context' | 'time', string>>,
  goods: [blankLine],
  pay: amounts,
  /** Days until the servers themselves close an unpaid order, confirm the arrival, or review the goods. */
  config: { cancel: 0, receiving: 0, comment: 0 },
  createtime: 0,
  paymenttime: 0,
  delivertime: 0,
  taketime: 0,
  createtime_text: '',
  paymenttime_text: '',
  delivertime_text: '',
  taketime_text: '',
  dealtime_text: '',
  statetime: '',
}
export type ShopOrder = typeof blankOrder

interface ShopOrderState extends OrderState {
  /** Heading of the order's page. */
  title: string
  /** Explains the state. `now` is in seconds. */
  reason?: (order: ShopOrder, now: number) => string
  /** Whether the user can request refunds for goods of an order in this state. */
  canRefund?: true
  /** Whether there is a parcel to follow. */
  hasParcel?: true
}

const DAY_S = 86_400
const until = (since: number, days: number | string, ending: string, now: number) =>
  timeLeftText(Number(since) + Number(days) * DAY_S, `分钟${ending}`, now)

/** By state: how an order is shown. `text` is for the list, `title` and `reason` are for the order's own page. */
export const shopStates: Partial<Record<string, ShopOrderState>> = {
  0: { text: '', title: '', reason: () => '剩余时间0' },
  1: {
    text: '等待支付',
    look: 'hot',
    title: '等待您付款',
    reason: ({ createtime, config }, now) => until(createtime, config.cancel, '自动关闭订单', now),
  },
  2: { text: '等待卖家发货', title: '付款成功', reason: () => '等待卖家发货', canRefund: true },
  3: {
    text: '卖家已发货',
    title: '待收货',
    reason: ({ delivertime, config }, now) => until(delivertime, config.receiving, '自动确认收货', now),
    canRefund: true,
    hasParcel: true,
  },
  4: {
    text: '交易成功',
    look: 'won',
    title: '待评论',
    reason: ({ taketime, config }, now) => until(taketime, config.comment, '自动评论', now),
    canRefund: true,
    hasParcel: true,
  },
  5: { text: '已退款', look: 'over', title: '退款订单', hasParcel: true },
  6: {
    text: '已完成',
    look: 'over',
    title: '订单已完成',
    reason: ({ dealtime_text }) => dealtime_text,
    canRefund: true,
    hasParcel: true,
  },
  7: { text: '订单已关闭', look: 'over', title: '交易关闭', reason: () => '订单已取消' },
}

/** The states of `shopStates` that the code compares with. */
export const SHOP_ORDER_STATE = { unpaid: 1, paid: 2, sent: 3, received: 4, closed: 7 }

/** Until when an order can be paid, as Unix time in seconds; Infinity if it has no such deadline. */
export const closesAt = ({ state, createtime, config }: ShopOrder) =>
  Number(state) === SHOP_ORDER_STATE.unpaid && Number(config.cancel)
    ? Number(createtime) + Number(config.cancel) * DAY_S
    : Infinity

/**
 * State of an order at `now` (seconds). An unpaid order counts as closed once its time to pay is over, even if the
 * servers haven't closed it yet.
 */
export const stateAt = (order: ShopOrder, now: number) =>
  now < closesAt(order) ? Number(order.state) : SHOP_ORDER_STATE.closed

/** Asked before the user confirms that the goods have arrived, as the shop then gets the money. */
export const ARRIVAL_QUESTION: Question = {
  content: '收到商品了吗？\n确认后无法撤回。',
  confirmText: '已收到',
  danger: true,
}

/** By `refund_status`: how the refund of an order line stands. */
const REFUND_TEXTS = ['退款', '退款中', '待退货', '退款完成', '退款关闭', '退款被拒']
export const refundText = ({ refund_status }: OrderLine) => REFUND_TEXTS[Number(refund_status)] ?? ''

export const isPickUp = ({ delivery_method }: Pick<ShopOrder, 'delivery_method'>) => Number(delivery_method) === 2

/** What the refund form needs to know of an order line. */
export const refundApplicationOf = (order: ShopOrder, goods: OrderLine) => ({
  order_id: order.id,
  goods,
  freight_type: order.freight_type,
  goods_number: order.goods.length,
})
export type RefundApplication = ReturnType<typeof refundApplicationOf>
