import { ask, type Question } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { readRecord, createOnTopCheck } from '@/platform/pages'
import { canPay, pay, PaymentFailure, type PayProvider } from '@/platform/payment'
import { addon } from '../api/addon'
import { config } from '../config'
import { formatDate, timeToTimestamp } from '../values/dates'
import { inBackground, Refusal } from '../api/failures'
import { fetchOrderStage, type OrderName, type OrderStage } from './order-stages'
import { ordersPaidWith, paymentFor, setPaymentStatus, type Payment } from './payments'
import { isRecord } from '../api/records'

export const CANNOT_PAY_TEXT = '网页版暂不支持付款'

/**
 * Opens the payment app for orders, and returns whether they were paid. Users who cancel get no message; those who paid
 * too late are told that the money comes back. Throws, without opening the payment app, if the servers refuse the
 * payment, or if an order may have been paid already. Call it inside of `oneAtATime`, so that two taps pay only once.
 */
export async function payWith(
  provider: PayProvider,
  fetchPaymentData: () => Promise<unknown>,
  orders: readonly OrderName[] = [],
  /** Name of something that a user orders only once, such as a place in a race. */
  place?: string,
) {
  if (!canPay) throw new Refusal(CANNOT_PAY_TEXT)
  const isSeen = createOnTopCheck()
  if (await checkPaid(...orders)) return true
  const paymentData = convertPaymentData(provider, await fetchPaymentData())
  // If the user has left the page or closed its payment sheet meanwhile, the payment app isn't opened.
  if (!isSeen()) throw new HttpFailure('request:fail abort')
  // Another tab may have opened the payment app for one of these orders meanwhile.
  if (orders.some(isUnclear)) throw new Refusal(UNCLEAR)

  setPaymentStatus(orders, 'open', place)
  const report = await openPaymentApp(provider, paymentData)
  setPaymentStatus(orders, report)
  return checkReport(report, orders)
}

/** What the payment app reports. Undefined if the user has cancelled: such a payment isn't remembered. */
type PaymentReport = 'paid' | 'failed' | undefined

async function openPaymentApp(provider: PayProvider, paymentData: string | object): Promise<PaymentReport> {
  try {
    await pay(provider, paymentData)
    return 'paid'
  } catch (error) {
    if (!(error instanceof PaymentFailure)) throw error
    return error.isCancelled ? undefined : 'failed'
  }
}

/**
 * Returns whether the orders are paid, and tells the user about a failure or a refund. The servers are asked, too, as the
 * payment app may report a failure although the money was taken, or take money for an order that was closed meanwhile.
 * If they don't know of the payment yet, the report counts.
 */
async function checkReport(report: PaymentReport, orders: readonly OrderName[]) {
  const stages = (await stagesOf(orders)) ?? []
  const tell = (content: string) => ask({ content, showCancel: false })

  if (report !== 'paid') {
    if (stages.length && stages.every(stage => stage === 'done')) return true
    // A payment without orders belongs to a web page, which shows the result itself.
    if (report === 'failed' && orders.length) await tell('支付失败')
    return false
  }
  if (!stages.some(isTooLate)) return true
  const isAnyInTime = !stages.every(isTooLate)
  await tell(isAnyInTime ? '已付款，其中有订单已关闭，这部分钱会退回' : '已付款，订单已关闭，钱会退回')
  return isAnyInTime
}

/**
 * Whether an order that has just been paid was closed before: somebody else bought the last item, or the time to pay was
 * over.
 */
const isTooLate = (stage: OrderStage) => stage === 'closed' || stage === 'returned'

const UNCLEAR = '付款确认中，请稍后再看'
/** Limits the wait for the state of an order, as the network may be lost. */
const maxWait = () => new Promise<undefined>(resolve => setTimeout(resolve, 3000))
/** The states of orders after the payment app has closed; undefined if the servers don't tell them soon. */
const stagesOf = (orders: readonly OrderName[]) =>
  Promise.race([inBackground(() => Promise.all(orders.map(fetchOrderStage))), maxWait()])

const isUnclear = (order: OrderName) => isWaiting(paymentFor(order))
const hasFailed = (payment?: Payment) => payment?.word === 'failed'
const isWaiting = (payment?: Payment) => payment?.word === 'open' || payment?.word === 'paid'

/**
 * Returns whether these orders were paid before, as far as this phone remembers. Throws if only some were, or if a
 * payment still has to be confirmed. After a reported failure, asks whether to pay again, as the money may have been
 * taken all the same. Before a user orders the same place in an event once more, call this with the name of that place,
 * as the earlier order isn't known then.
 */
export async function checkPaid(...names: string[]) {
  const payments = names.flatMap(name => paymentFor(name) ?? [])
  const stages = await Promise.all(payments.map(({ order }) => fetchOrderStage(order)))
  const done = stages.filter(stage => stage === 'done').length
  if (done) {
    if (done < names.length) throw new Refusal('其中有订单已经付款')
    return true
  }
  const waiting = payments.filter((_, at) => stages[at] === 'unpaid')
  if (waiting.some(isWaiting)) throw new Refusal(UNCLEAR)
  const failedOrders = waiting.filter(hasFailed).map(({ order }) => order)
  if (!failedOrders.length) return false
  if (!(await ask(payAgainQuestion))) throw new HttpFailure('request:fail abort')
  // The user has confirmed that no money was taken.
  setPaymentStatus(failedOrders)
  return false
}

/**
 * Returns whether an order may be cancelled, after asking the user. Throws if the order was paid after all, or if its
 * payment still has to be confirmed.
 */
export async function mayCancel(order: OrderName, question?: Question) {
  const isInDoubt = hasFailed(paymentFor(order))
  if (isInDoubt && (await inBackground(() => fetchOrderStage(order))) === 'done')
    throw new Refusal('付款已经成功，订单没有取消')
  // If the payment app has reported a failure, warn that the money may have been taken. Otherwise, ask the page's own
  // question, if there is one.
  const asked = isInDoubt ? cancelAnywayQuestion : question
  // The button for "no" isn't called 取消, as that could also mean to cancel the order.
  if (asked && !(await ask({ cancelText: '再想想', ...asked }))) return false
  if (isUnclear(order)) throw new Refusal(UNCLEAR)
  return true
}

/** Forgets a payment whose result is unknown, if the user confirms that they haven't paid. */
export async function confirmNotPaid(order: OrderName) {
  if (await ask(notPaidQuestion)) setPaymentStatus(ordersPaidWith(order))
}

const payAgainQuestion = {
  content: '上一次付款没有成功。如果钱已经扣了，请先不要再付，稍后再看结果。',
  confirmText: '再付一次',
  cancelText: '先不付',
}
const cancelAnywayQuestion = {
  content: '上一次付款没有成功。如果钱已经扣了，请先不要取消，稍后再看结果。',
  confirmText: '仍要取消',
  cancelText: '先不取消',
  danger: true,
}
const notPaidQuestion = {
  content: '还没有收到付款的结果。如果钱已经扣了，请再等一等，不要重复付款。',
  confirmText: '我没有付款',
  cancelText: '再等等',
}

/** Converts the servers' payment data for the payment app: Alipay takes the text as it is, WeChat the record in it. */
function convertPaymentData(provider: PayProvider, order: unknown) {
  const text = typeof order === 'string' ? order : ''
  const paymentData = provider === 'alipay' ? text : isRecord(order) ? order : readRecord(text)
  if (!paymentData) throw new Refusal('没有拿到支付信息，请稍后再试')
  return paymentData
}

interface EntryPayment {
  orderid: string
  paytype?: 'alipay' | 'wechat'
}
const providerOf = (paytype: EntryPayment['paytype']) => (paytype === 'wechat' ? 'wxpay' : 'alipay')

/**
 * Name of a user's place in a match: the title and the date. Next week's match may have the same title, and orders
 * don't say which match they are for.
 */
export const matchEntryName = (title: string, start: number | string) =>
  `${title} ${formatDate(timeToTimestamp(start), 'yyyy-MM-dd')}`

/**
 * Pays an entry in a match. `place` is stored with the payment. If the user enters the match again, the app can then
 * check whether the earlier entry was paid.
 */
export const payMatch = ({ orderid, place, paytype = 'alipay' }: EntryPayment & { place: string }) =>
  payWith(providerOf(paytype), () => addon.orderPay({ paytype, method: 'app', orderid }), [`entry:${orderid}`], place)

/** Pays an entry from the older sign-up, where a user enters several players. */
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
