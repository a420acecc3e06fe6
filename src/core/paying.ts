import { HttpFailure } from '@/platform/http'
import { readRecord, whileSeen } from '@/platform/pages'
import { pay, PaymentFailure, type PayProvider } from '@/platform/payment'
import { isInstalled } from '@/platform/stand-in'
import { addon } from './api/addon'
import { config } from './config'
import { Refusal } from './failures'
import { isRecord } from './records'

const APPS = { alipay: ['alipay', '支付宝'], wxpay: ['weixin', '微信'] } as const

/** Refuses where the payment app is missing: to be asked before an order is made that has to be paid. */
export async function needPaymentApp(provider: PayProvider) {
  const [app, name] = APPS[provider]
  if (!(await isInstalled(app))) throw new Refusal(`请安装${name}再支付`)
}

/**
 * Takes the order from the servers to its payment app, and answers whether it was paid; whoever gives up has not. What
 * the servers refuse never gets there. One tap pays once when this is called inside of `once`.
 */
export async function payWith(provider: PayProvider, order: () => Promise<unknown>) {
  await needPaymentApp(provider)
  const isSeen = whileSeen()
  const paper = readPaper(provider, await order())
  // Whoever has left the page or closed its sheet meanwhile is not asked for money.
  if (!isSeen()) throw new HttpFailure('request:fail abort')
  try {
    await pay(provider, paper)
    return true
  } catch (error) {
    if (error instanceof PaymentFailure) return false
    throw error
  }
}

/** Alipay takes the servers' text as it is, WeChat the record that is written in it. */
function readPaper(provider: PayProvider, order: unknown) {
  const text = typeof order === 'string' ? order : ''
  const paper = provider === 'alipay' ? text : isRecord(order) ? order : readRecord(text)
  if (!paper) throw new Refusal('没有拿到支付信息，请稍后再试')
  return paper
}

/** Pays an order of the older sign-up, which some pages know together with its project. */
export const payProject = (orderid: string, paytype: 'alipay' | 'wechat' = 'alipay', id?: string) =>
  payWith(paytype === 'alipay' ? 'alipay' : 'wxpay', () =>
    addon.payment({ id, orderid, paytype, method: 'app', appid: config.appid }),
  )
