import type { DeliveryAddress } from '@/core/shop/addresses'
import type { OrderState } from '@/ui/orders/OrderCard.vue'
import { timeLeftText } from './time-left-text'

interface PointsLine {
  id: number
  /** The `id` of the `PointsOrder`, not its `order_id`. */
  order_id: number
  goods_id: number
  goods_name: string
  goods_thumb: string
  score: number | string
  money: number | string
  buy_num: number | string
}

export interface PointsOrder {
  id: number
  /** The order number that the user sees. */
  order_id: string
  status: number | string
  shop_id: number
  /** 2 if the goods are picked up at the shop. */
  delivery_method: number | string
  createtime: number
  delivertime: number
  taketime: number
  dealtime_text: string
  address_info: Partial<DeliveryAddress>
  store_addr: string
  lat: number | string
  lng: number | string
  virtual_name: string
  virtual_sn: string
  refund_content: string
  order_goods: PointsLine[]
}

export const blankPointsOrder: PointsOrder = {
  id: 0,
  order_id: '',
  status: '',
  shop_id: 0,
  delivery_method: 1,
  createtime: 0,
  delivertime: 0,
  taketime: 0,
  dealtime_text: '',
  address_info: {},
  store_addr: '',
  lat: '',
  lng: '',
  virtual_name: '',
  virtual_sn: '',
  refund_content: '',
  order_goods: [],
}

interface PointsState extends OrderState {
  /** Heading of the order's page. */
  title: string
  /** Explains the state. `now` is in seconds. */
  reason?: (order: PointsOrder, now: number) => string
  /** Whether the user can ask for help with the goods. */
  hasHelp?: true
  parcel?: string
}

const DAY_S = 86_400
const PAYMENT_PERIOD_S = 3 * DAY_S

export const pointsStates: Partial<Record<string, PointsState>> = {
  '-3': { text: '', title: '异常订单' },
  '-2': { text: '', title: '订单已驳回' },
  '-1': { text: '', title: '交易关闭', reason: () => '订单已取消' },
  0: {
    text: '等待支付',
    look: 'hot',
    title: '等待您付款',
    reason: ({ createtime }, now) => timeLeftText(createtime + PAYMENT_PERIOD_S, '分钟自动关闭订单', now),
  },
  1: { text: '等待卖家发货', title: '付款成功', reason: () => '等待卖家发货', hasHelp: true },
  2: {
    text: '卖家已发货',
    title: '待收货',
    reason: ({ delivertime }, now) => timeLeftText(delivertime + 7 * DAY_S, '分钟自动确认收货', now),
    hasHelp: true,
    parcel: '已发货',
  },
  3: {
    text: '交易成功',
    look: 'won',
    title: '已收货',
    reason: ({ taketime }, now) => timeLeftText(taketime + 7 * DAY_S, '分钟自动评论', now),
    hasHelp: true,
    parcel: '已签收',
  },
  4: { text: '退货中', title: '退货中', reason: ({ dealtime_text }) => dealtime_text, parcel: '' },
  5: { text: '已退款', look: 'over', title: '已退款', parcel: '' },
  6: { text: '退款申请中', title: '退款申请中', parcel: '' },
  7: { text: '拒绝退款', look: 'over', title: '退款已拒绝', hasHelp: true, parcel: '' },
}

/** The states of `pointsStates` that the code compares with. */
export const POINTS_ORDER_STATUS = { closed: -1, unpaid: 0, paid: 1, sent: 2 }

/** Until when an order can be paid, as Unix time in seconds; Infinity if it has no such deadline. */
export const closesAt = ({ status, createtime }: PointsOrder) =>
  Number(status) === POINTS_ORDER_STATUS.unpaid && createtime ? Number(createtime) + PAYMENT_PERIOD_S : Infinity

/**
 * State of an order at `now` (seconds). An unpaid order counts as closed once its time to pay is over, even if the
 * servers haven't closed it yet.
 */
export const stateAt = (order: PointsOrder, now: number) =>
  now < closesAt(order) ? Number(order.status) : POINTS_ORDER_STATUS.closed

/** The tabs of the list, with the state that each asks for. */
export const pointsTabs = [
  { title: '全部', state: -1 },
  { title: '待支付', state: 0 },
  { title: '待发货', state: 1 },
  { title: '待收货', state: 2 },
  { title: '退款', state: 4 },
]

export const isPickUp = ({ delivery_method }: Pick<PointsOrder, 'delivery_method'>) => Number(delivery_method) === 2
