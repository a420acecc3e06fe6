import { ask, type Question } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { readRecord, whileSeen } from '@/platform/pages'
import { canPay, pay, PaymentFailure, type PayProvider } from '@/platform/payment'
import { addon } from './api/addon'
import { config } from './config'
import { inBackground, Refusal } from './failures'
import { confirm, failedFor, forget, isConfirming, remember, type Names } from './payments'
import { isRecord } from './records'

export const CANNOT_PAY = '网页版暂不支持付款'

/**
 * Takes an order from the servers to its payment app, and answers whether it was paid; whoever gives up has not. What
 * the servers refuse never gets there, and neither does what may have been paid already. Behind the name of the order
 * stands what else nobody pays or orders anew until that is clear: `'match:2026122400001012', 'event:12'`. One tap pays
 * once when this is called inside of `once`.
 */
export async function payWith(provider: PayProvider, order: () => Promise<unknown>, ...names: Names) {
  if (!canPay) throw new Refusal(CANNOT_PAY)
  const isSeen = whileSeen()
  if (await isPaid(names)) return true
  const paper = readPaper(provider, await order())
  // Whoever has left the page or closed its sheet meanwhile is not asked for money.
  if (!isSeen()) throw new HttpFailure('request:fail abort')
  return take(() => pay(provider, paper), names)
}

/** The same for what the servers take themselves, such as points. */
export const payByServers = async (run: () => Promise<unknown>, ...names: Names) =>
  (await isPaid(names)) || take(run, names)

async function isPaid([order, ...wanted]: Names) {
  if ((await confirm(order)) === 'done') return true
  await settle(order, ...wanted)
  return false
}

/**
 * Refuses what waits for its payment to be confirmed, and asks about what a payment app called failed: that may come
 * through all the same. To be called with the names of what is ordered, before an order is made that takes its place.
 */
export async function settle(...names: string[]) {
  for (const name of names) {
    const failed = failedFor(name)
    const isDone = (await confirm(name)) === 'done'
    if (isConfirming(name)) throw new Refusal('付款确认中，请稍后再看')
    if (!failed) continue
    if (!(await ask(isDone ? arrived : doubtful))) throw new HttpFailure('request:fail abort')
    forget(failed)
  }
}

/**
 * Asks before an order is cancelled, by a name of its payment: money that a payment app called failed may be on its way,
 * and would then have bought nothing. Where none is in doubt, the page's own question is asked, if it has one.
 */
export async function mayCancel(name: string, question?: Question) {
  const isInDoubt = !!failedFor(name)
  if (isInDoubt && (await inBackground(() => confirm(name))) === 'done') throw new Refusal('付款已经成功，订单没有取消')
  const asked = isInDoubt ? hasty : question
  return !asked || !!(await ask(asked))
}

const choice = { confirmText: '再付一次', cancelText: '先不付' }
const arrived = { content: '上一次付款已经成功。还要再付一次吗？', ...choice }
/** The servers may hear late of what was paid after all. */
const doubtful = { content: '上一次付款没有成功。如果钱已经扣了，请先不要再付，稍后再看结果。', ...choice }
const hasty = {
  content: '上一次付款没有成功。如果钱已经扣了，请先不要取消，稍后再看结果。',
  confirmText: '仍要取消',
  cancelText: '先不取消',
  danger: true,
}

async function take(run: () => Promise<unknown>, names: Names) {
  remember(names, 'open')
  try {
    await run()
  } catch (error) {
    const isUnsure = error instanceof PaymentFailure || error instanceof HttpFailure
    if (isUnsure) remember(names, 'unsure')
    else forget(names)
    if (!(error instanceof PaymentFailure)) throw error
    // A payment app may say no to what has been paid.
    const stage = await confirm(names[0])
    if (stage === 'unpaid' && !error.isCancelled) remember(names, 'failed')
    else forget(names)
    return stage === 'done'
  }
  remember(names, 'paid')
  // Mostly the servers know by now. Whoever has lost the network needn't wait for that.
  await Promise.race([inBackground(() => confirm(names[0])), new Promise(resolve => setTimeout(resolve, 3000))])
  return true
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

/** Pays an entry in a match. Whoever enters it anew meanwhile would lose the place. */
export const payMatch = ({ orderid, title, paytype = 'alipay' }: EntryPayment & { title: string }) =>
  payWith(
    providerOf(paytype),
    () => addon.orderPay({ paytype, method: 'app', orderid }),
    `match:${orderid}`,
    `entry:${orderid}`,
    `event:${title}`,
  )

/**
 * The same for the older sign-up, where some pages know the order together with its project. What all of them know of
 * the event is when it starts.
 */
export const payProject = ({ id, orderid, start, paytype = 'alipay' }: EntryPayment & { id?: string; start: string }) =>
  payWith(
    providerOf(paytype),
    () => addon.payment({ id, orderid, paytype, method: 'app', appid: config.appid }),
    `project:${orderid}`,
    `entry:${orderid}`,
    `signup:${start}`,
  )
