import { ask, type Question } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { readRecord, whileSeen } from '@/platform/pages'
import { canPay, pay, PaymentFailure, type PayProvider } from '@/platform/payment'
import { addon } from './api/addon'
import { config } from './config'
import { formatDate, timeToTimestamp } from './dates'
import { inBackground, Refusal } from './failures'
import { askStage, type OrderName, type OrderStage } from './order-stages'
import { paidWith, paymentFor, rememberPayment, type Payment } from './payments'
import { isRecord } from './records'

export const CANNOT_PAY = '网页版暂不支持付款'

/**
 * Takes orders from the servers to their payment app, and answers whether they were paid; whoever gives up has not, and
 * is told nothing, as they know it. Neither has who paid too late: they are told that the money comes back. What the servers
 * refuse never gets there, and neither does what may have been paid already. One tap pays once when this is called inside
 * of `oneAtATime`.
 */
export async function payWith(
  provider: PayProvider,
  fetchPaper: () => Promise<unknown>,
  orders: readonly OrderName[] = [],
  /** What nobody orders twice, such as a place in a race. */
  place?: string,
) {
  if (!canPay) throw new Refusal(CANNOT_PAY)
  const isSeen = whileSeen()
  if (await checkPaid(...orders)) return true
  const paper = readPaper(provider, await fetchPaper())
  // Whoever has left the page or closed its sheet meanwhile is not asked for money.
  if (!isSeen()) throw new HttpFailure('request:fail abort')
  // It may have been taken to its payment app elsewhere meanwhile.
  if (orders.some(isUnclear)) throw new Refusal(UNCLEAR)
  rememberPayment(orders, 'open', place)
  try {
    await pay(provider, paper)
  } catch (error) {
    const isNo = error instanceof PaymentFailure && !error.isCancelled
    rememberPayment(orders, isNo ? 'failed' : undefined)
    if (!(error instanceof PaymentFailure)) throw error
    // A payment app may say no to what has been paid.
    const stages = await stagesOf(orders)
    const isDone = !!stages?.length && stages.every(stage => stage === 'done')
    // A web page, whose orders nobody knows here, says itself what came of them.
    if (isNo && !isDone && orders.length) await ask({ content: '支付失败', showCancel: false })
    return isDone
  }
  rememberPayment(orders, 'paid')
  // The last piece may have gone to somebody else, or the time to pay was over.
  const stages = await stagesOf(orders)
  if (!stages?.length || !stages.every(isTooLate)) return true
  await ask({ content: '已付款，订单已关闭，钱会退回', showCancel: false })
  return false
}

/** Of an order that has just been paid. */
const isTooLate = (stage: OrderStage) => stage === 'closed' || stage === 'returned'

const UNCLEAR = '付款确认中，请稍后再看'
/** Ends the wait for the servers' word on an order: whoever has lost the network needn't wait for it. */
const patience = () => new Promise<undefined>(resolve => setTimeout(resolve, 3000))
/** How orders stand once their payment app has answered; nothing where the servers don't say so soon. */
const stagesOf = (orders: readonly OrderName[]) =>
  Promise.race([inBackground(() => Promise.all(orders.map(askStage))), patience()])

const isUnclear = (order: OrderName) => isWaiting(paymentFor(order))
const hasFailed = (payment?: Payment) => payment?.word === 'failed'
const isWaiting = (payment?: Payment) => payment?.word === 'open' || payment?.word === 'paid'

/**
 * Whether it was paid before, as far as this phone remembers. Refuses what waits for its payment to be confirmed, and asks
 * about what a payment app called failed: that may come through all the same. To be called with a place before an order
 * is made that takes that of another.
 */
export async function checkPaid(...names: string[]) {
  const payments = names.flatMap(name => paymentFor(name) ?? [])
  const stages = await Promise.all(payments.map(({ order }) => askStage(order)))
  const done = stages.filter(stage => stage === 'done').length
  if (done) {
    if (done < names.length) throw new Refusal('其中有订单已经付款')
    return true
  }
  const waiting = payments.filter((_, at) => stages[at] === 'unpaid')
  if (waiting.some(isWaiting)) throw new Refusal(UNCLEAR)
  const failed = waiting.filter(hasFailed).map(({ order }) => order)
  if (!failed.length) return false
  if (!(await ask(doubtful))) throw new HttpFailure('request:fail abort')
  // They know that no money has gone.
  rememberPayment(failed)
  return false
}

/**
 * Asks before an order is cancelled: money that a payment app called failed may be on its way, and would then have bought
 * nothing. Where none is in doubt, the page's own question is asked, if it has one. It can't be refused with 取消, which
 * would read as cancelling the order.
 */
export async function mayCancel(order: OrderName, question?: Question) {
  const isInDoubt = hasFailed(paymentFor(order))
  if (isInDoubt && (await inBackground(() => askStage(order))) === 'done')
    throw new Refusal('付款已经成功，订单没有取消')
  const asked = isInDoubt ? hasty : question
  if (asked && !(await ask({ cancelText: '再想想', ...asked }))) return false
  if (isUnclear(order)) throw new Refusal(UNCLEAR)
  return true
}

/** For whoever says that they have paid nothing, where the payment app has said nothing. */
export async function deny(order: OrderName) {
  if (await ask(unheard)) rememberPayment(paidWith(order))
}

/** The servers may hear late of what was paid after all. */
const doubtful = {
  content: '上一次付款没有成功。如果钱已经扣了，请先不要再付，稍后再看结果。',
  confirmText: '再付一次',
  cancelText: '先不付',
}
const hasty = {
  content: '上一次付款没有成功。如果钱已经扣了，请先不要取消，稍后再看结果。',
  confirmText: '仍要取消',
  cancelText: '先不取消',
  danger: true,
}
const unheard = {
  content: '还没有收到付款的结果。如果钱已经扣了，请再等一等，不要重复付款。',
  confirmText: '我没有付款',
  cancelText: '再等等',
}

/** Alipay takes the servers' text as it is, WeChat the record that is written in it. */
function readPaper(provider: PayProvider, order: unknown) {
  const text = typeof order === 'string' ? order : ''
  const paper = provider === 'alipay' ? text : isRecord(order) ? order : readRecord(text)
  if (!paper) throw new Refusal('没有拿到支付信息，请稍后再试')
  return paper
}

interface EntryPayment {
  orderid: string
  paytype?: 'alipay' | 'wechat'
}
const providerOf = (paytype: EntryPayment['paytype']) => (paytype === 'wechat' ? 'wxpay' : 'alipay')

/** A place in a match. Orders don't say which match they are for, and next week's may have the same title. */
export const placeIn = (title: string, start: number | string) =>
  `${title} ${formatDate(timeToTimestamp(start), 'yyyy-MM-dd')}`

/** Pays an entry in a match. Whoever enters it anew meanwhile would lose the place. */
export const payMatch = ({ orderid, place, paytype = 'alipay' }: EntryPayment & { place: string }) =>
  payWith(providerOf(paytype), () => addon.orderPay({ paytype, method: 'app', orderid }), [`entry:${orderid}`], place)

/** The same for the older sign-up, where somebody enters several players. */
export const payProject = ({
  id,
  orderid,
  place,
  paytype = 'alipay',
}: EntryPayment & { id?: string; place?: string }) =>
  payWith(
    providerOf(paytype),
    () => addon.payment({ id, orderid, paytype, method: 'app', appid: config.appid }),
    [`entry:${orderid}`],
    place,
  )
