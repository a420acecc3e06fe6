import { bcadd, bcmul } from '@/core/values/decimal'
import { parseRecord } from '@/core/api/records'
import type { Question } from '@/platform/dialogs'
import type { OrderState } from '@/ui/orders/OrderCard.vue'
import { timeLeftText } from '../order/time-left-text'
import type { OrderLine, RefundApplication } from '../order/shop-orders'
import type { Pictures } from '../parts/pictures'

export const blankRefund = {
  id: 0,
  state: 0 as number | string,
  createtime: 0,
  agreetime: 0,
  /** When the goods were sent back. */
  returntime: 0,
  rejecttime_text: '',
  completetime_text: '',
  closingtime_text: '',
  statetime: '',
  /**
   * For how many days a refund waits for the shop's decision (`autoagree`), for the buyer to send the goods back
   * (`returntime`), and for the shop to receive them (`receivingtime`).
   */
  config: { autoagree: 0, returntime: 0, receivingtime: 0 },
  /** The couriers that may bring the goods back. */
  kuaidi: [] as { code: string; name?: string }[],
  type_text: '',
  price: '',
  expressType: -1,
  type: -1,
  reason: -1,
  images: undefined as Pictures,
  refund_content: '',
  goods_number: 0,
  freight_type: 0,
  express_no: '',
  goods: {} as Partial<OrderLine>,
  shop: {} as { id?: number; shopname?: string },
}
export type Refund = typeof blankRefund

/** Asked before the user closes a refund, as they can't request another one for the same goods. */
export const CLOSE_QUESTION: Question = { content: '确定关闭退款？\n关闭后，这件商品不能再申请退款。', danger: true }

interface RefundState extends OrderState {
  about: string
  /** Texts for the list of refunds, if they differ from those on the refund's own page. */
  inList?: { text?: string; about?: string }
  /** Text that says until when the state lasts, or since when. `now` is in seconds. */
  until(refund: Refund, now: number): string
  canClose?: true
}

const DAY_S = 86_400
const left = (since: number, days: number | string, now: number) =>
  timeLeftText(Number(since) + Number(days) * DAY_S, '分', now)

export const refundStates: Partial<Record<string, RefundState>> = {
  0: {
    text: '等待卖家同意',
    about: '您已成功发起退款，等待卖家同意',
    inList: { about: '成功发起退款等待卖家同意' },
    until: ({ createtime, config }, now) => left(createtime, config.autoagree, now),
    canClose: true,
  },
  1: {
    text: '等待买家退货',
    about: '您发起的退款卖家已同意，请退货',
    inList: { about: '卖家已同意，请退货' },
    until: ({ agreetime, config }, now) => left(agreetime, config.returntime, now),
    canClose: true,
  },
  2: {
    text: '卖家拒绝退款',
    about: '您可以修改退货申请再次发起',
    until: ({ rejecttime_text }) => rejecttime_text,
    canClose: true,
  },
  3: {
    text: '平台介入',
    about: '您已申请平台介入，请等待平台对此判定',
    inList: { about: '已申请平台介入，请等待平台判定' },
    until: () => '等待平台处理',
    canClose: true,
  },
  4: { text: '退款完成', about: '退款完成', until: ({ completetime_text }) => completetime_text },
  5: {
    text: '退款关闭',
    about: '您已关闭本次退款申请',
    inList: { about: '您已关闭退款申请' },
    until: ({ closingtime_text }) => closingtime_text,
  },
  6: {
    text: '等待卖家收取退货',
    about: '如果商家确认收到货物，并核查没有问题，将退款给您',
    inList: { text: '等待卖家签收退货', about: '等待商家收到货物并退款给您' },
    until: ({ returntime, config }, now) => left(returntime, config.receivingtime, now),
    canClose: true,
  },
}

export function listWords({ state }: Refund) {
  const { text = '', about = '', inList } = refundStates[state] ?? {}
  return { text, about, ...inList }
}

/**
 * By field of a refund request: the answers that the user can choose from. The servers get the index of the chosen one.
 */
export const REFUND_CHOICES = {
  expressType: ['未收到货', '已收到货'],
  type: ['我要退款(无需退货)', '退货退款'],
  reason: ['不喜欢', '空包裹', '一直未送达', '颜色/尺码不符', '质量问题', '少件漏发', '假冒品牌'],
}

const whole = (sum: number | string) => Math.trunc(Number(sum)) || 0
/** Whether the freight is refunded, too: if the order has no other goods, or if its `freight_type` is 2. */
const withFreight = ({ goods_number, freight_type }: { goods_number: number; freight_type: number | string }) =>
  Number(goods_number) === 1 || Number(freight_type) === 2

/**
 * The most that can be refunded for an order line, with an explanation. If it isn't known what was paid, the price
 * counts.
 */
export function refundLimitOf({
  goods,
  ...order
}: Pick<RefundApplication, 'goods_number' | 'freight_type'> & Pick<Refund, 'goods'>) {
  const sums = { actual_payment: '', price: 0, number: 0, discount_price: 0, freight_price: 0 }
  const { actual_payment, price, number, discount_price, freight_price } = parseRecord(goods, sums)
  const isWhole = withFreight(order)
  const sum = bcmul(price, number)
  const paid = actual_payment || sum
  const total = isWhole ? bcadd(paid, freight_price) : paid
  const discount = whole(discount_price) > 0 ? `，其中总额￥${sum}，优惠￥${discount_price}` : ''
  const freight = whole(freight_price) ? `，${isWhole ? '包含运费' : '策略不包含运费'}￥${freight_price}` : ''
  return { total: Number(total), info: `${isWhole ? '' : '注意：'}最多￥${total}${discount}${freight}` }
}
