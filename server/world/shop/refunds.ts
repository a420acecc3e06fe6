import { refuse } from '../../refusal'
import { inDays } from '../dates'
import { personOf } from '../people/people'
import { giveBack, stepOf, unwanted, type Line, type Purchase } from './purchases'

export type RefundState = 'asked' | 'agreed' | 'refused' | 'platform' | 'done' | 'closed' | 'returning'

/** What somebody wants back for one line of an order. */
export interface Refund {
  id: number
  purchase: Purchase
  line: Line
  state: RefundState
  hasGoods: boolean
  /** The goods go back too. */
  withGoods: boolean
  /** By its place in the list of reasons. */
  reason: number
  yuan: number
  note: string
  photos: string[]
  /** When it came to its states. */
  times: Partial<Record<RefundState, Date>>
  parcel?: { courier: string; number: string }
  log: { person: number; text: string; time: Date }[]
}

export const refunds: Refund[] = []

/** The newest first. */
export const refundsOf = (person: number) =>
  refunds.filter(({ purchase }) => purchase.order.person === person).sort((a, b) => b.id - a.id)

export const refundOf = (person: number, id?: number | string) =>
  refundsOf(person).find(refund => refund.id === Number(id)) ?? refuse('售后单不存在')

/** The latest case of a line. */
export const caseOf = (line: Line) => refunds.findLast(refund => refund.line === line)

export const isUnderWay = ({ state }: Refund) => state !== 'done' && state !== 'closed'

type Asked = Pick<Refund, 'hasGoods' | 'withGoods' | 'reason' | 'yuan' | 'note' | 'photos'>

export function askRefund(purchase: Purchase, line: Line, asked: Asked, at = new Date()) {
  if (!['paid', 'sent', 'received', 'done'].includes(stepOf(purchase))) refuse('订单当前状态不可退款')
  if (caseOf(line)) refuse('该商品已申请过售后')
  if (asked.yuan > line.paid + purchase.freight) refuse('退款金额超过可退金额')
  const refund: Refund = { id: refunds.length + 1, purchase, line, ...asked, state: 'asked', times: {}, log: [] }
  refunds.push(refund)
  return moveRefund(refund, 'asked', { by: purchase.order.person, text: '发起了退款申请' }, at)
}

/** Brings a case to another state; once it is done, the shop has its goods and the buyer the money. */
export function moveRefund(
  refund: Refund,
  state: RefundState,
  { by, text }: { by: number; text: string },
  at = new Date(),
) {
  if (!isUnderWay(refund)) refuse('售后已结束')
  refund.state = state
  refund.times[state] = at
  refund.log.push({ person: by, text, time: at })
  if (state === 'done') giveBack(refund.line)
  return refund
}

const asked = askRefund(
  unwanted,
  unwanted.lines[0]!,
  {
    hasGoods: true,
    withGoods: true,
    reason: 3,
    yuan: unwanted.lines[0]!.paid,
    note: '颜色比图片深，想换成藤紫',
    photos: ['ware-bottle-coral'],
  },
  inDays(-2, '21:10'),
)
const keeper = personOf(unwanted.shop.staff)!
moveRefund(asked, 'agreed', { by: keeper.id, text: '同意退款，请把商品寄回' }, inDays(-1, '9:30'))
