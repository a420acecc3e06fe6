import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { personOf } from '../people/people'
import { purchaseStateOf, restock, unwantedPurchase, type Line, type Purchase } from './purchases'

export type RefundState = 'asked' | 'agreed' | 'refused' | 'platform' | 'done' | 'closed' | 'returning'

/** A buyer's request for money back, for one line of an order. */
export interface Refund {
  id: number
  purchase: Purchase
  line: Line
  state: RefundState
  /** Whether the buyer has seen the refund since its state last changed. */
  isSeen?: boolean
  hasGoods: boolean
  /** Whether the buyer also returns the goods. */
  withGoods: boolean
  /** Why the buyer wants a refund: an index in the app's list of reasons. */
  reason: number
  yuan: number
  note: string
  photos: string[]
  /** When the refund reached each state. */
  times: Partial<Record<RefundState, Date>>
  parcel?: { courier: string; number: string }
  log: { person: number; text: string; time: Date }[]
}

export const refunds: Refund[] = []

/** A person's refunds, the newest first. */
export const refundsOf = (person: number) =>
  refunds.filter(({ purchase }) => purchase.order.person === person).sort((a, b) => b.id - a.id)

export const refundOf = (person: number, id?: number | string) =>
  refundsOf(person).find(refund => refund.id === Number(id)) ?? refuse('售后单不存在')

/** The latest refund for a line of an order. */
export const latestRefundOf = (line: Line) => refunds.findLast(refund => refund.line === line)

export const isUnderWay = ({ state }: Refund) => state !== 'done' && state !== 'closed'

type Asked = Pick<Refund, 'hasGoods' | 'withGoods' | 'reason' | 'yuan' | 'note' | 'photos'>

export function askRefund(purchase: Purchase, line: Line, asked: Asked, at = new Date()) {
  if (!['paid', 'sent', 'received', 'done'].includes(purchaseStateOf(purchase))) refuse('订单当前状态不可退款')
  if (latestRefundOf(line)) refuse('该商品已申请过售后')
  checkSum(purchase, line, asked.yuan)
  const refund: Refund = { id: refunds.length + 1, purchase, line, ...asked, state: 'asked', times: {}, log: [] }
  refunds.push(refund)
  return moveRefund(refund, 'asked', { by: purchase.order.person, text: '发起了退款申请' }, at)
}

/** Changes the state of a refund. */
export function moveRefund(
  refund: Refund,
  state: RefundState,
  { by, text }: { by: number; text: string },
  at = new Date(),
) {
  if (!isUnderWay(refund)) refuse('售后已结束')
  refund.state = state
  refund.isSeen = false
  refund.times[state] = at
  refund.log.push({ person: by, text, time: at })
  if (state === 'done') markReturned(refund)
  return refund
}

/** Marks the goods as returned, unless the buyer keeps them and gets only a part of the money back. */
function markReturned({ purchase, line, withGoods, yuan }: Refund) {
  const isPaidBack = yuan >= line.paid
  line.isReturned = withGoods || isPaidBack
  if (withGoods || (isPaidBack && !purchase.parcel)) restock(line)
}

/**
 * Returns a refund for the buyer to read. If the buyer has seen its current state before, the simulated shop or
 * platform replies first.
 */
export function showRefund(refund: Refund) {
  if (refund.isSeen) replyForShop(refund)
  else refund.isSeen = true
  return refund
}

/** Replies for the shop or the platform. Buyers who have received the goods must return them to get their money. */
function replyForShop(refund: Refund) {
  const { state, hasGoods, withGoods, purchase } = refund
  const say = (next: RefundState, text: string) => moveRefund(refund, next, { by: purchase.shop.staff, text })
  if (state === 'returning') say('done', '已收到退货，退款已原路退回')
  if (state === 'platform') say('done', '平台判定退款，退款已原路退回')
  if (state !== 'asked') return
  if (withGoods) say('agreed', '同意退款，请把商品寄回')
  else if (hasGoods) say('refused', '已经收到的商品请选择退货退款')
  else say('done', '同意退款，退款已原路退回')
}

/** Changes a buyer's request for a refund and sends it to the shop again, also after a refusal. */
export function askAgain(refund: Refund, asked: Asked) {
  if (!['asked', 'refused'].includes(refund.state)) refuse('售后当前不能修改')
  checkSum(refund.purchase, refund.line, asked.yuan)
  Object.assign(refund, asked)
  moveRefund(refund, 'asked', { by: refund.purchase.order.person, text: '修改了退款申请' })
}

function checkSum({ freight }: Purchase, { paid }: Line, yuan: number) {
  if (Math.round((yuan - paid - freight) * 100) > 0) refuse('退款金额超过可退金额')
}

export function sendBack(refund: Refund, parcel: { courier: string; number: string }) {
  if (refund.state !== 'agreed') refuse('售后当前不能寄回商品')
  refund.parcel = parcel
  const text = `已寄回商品，运单号 ${parcel.number}`
  moveRefund(refund, 'returning', { by: refund.purchase.order.person, text })
}

export function askPlatform(refund: Refund) {
  if (refund.state !== 'refused') refuse('卖家拒绝后才能申请平台介入')
  moveRefund(refund, 'platform', { by: refund.purchase.order.person, text: '申请平台介入' })
}

const asked = askRefund(
  unwantedPurchase,
  unwantedPurchase.lines[0]!,
  {
    hasGoods: true,
    withGoods: true,
    reason: 3,
    yuan: unwantedPurchase.lines[0]!.paid,
    note: '颜色比图片深，想换成藤紫',
    photos: ['ware-bottle-coral'],
  },
  inDays(-2, '21:10'),
)
const keeper = personOf(unwantedPurchase.shop.staff)!
moveRefund(asked, 'agreed', { by: keeper.id, text: '同意退款，请把商品寄回' }, inDays(-1, '9:30'))
