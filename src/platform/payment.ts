import { askPhone, hasLocalServers } from './stand-in'

const APPS = { alipay: '支付宝', wxpay: '微信支付' }

export type PayProvider = keyof typeof APPS

/** No browser hands an order to a payment app. */
export const canPay = hasLocalServers

/** Cancelled payments fail as well. */
export class PaymentFailure extends Error {
  constructor(readonly errMsg: string) {
    super(errMsg)
  }

  get isCancelled() {
    return this.errMsg.endsWith('cancel')
  }
}

/**
 * Hands an order to a payment app: as text the server's order text, as a record what the app asks for.
 * Settles when it has been paid.
 */
export async function pay(provider: PayProvider, order: string | object): Promise<void> {
  const answer = await askPhone(APPS[provider], ['支付成功', '支付失败'])
  if (answer !== 0) throw new PaymentFailure(answer < 0 ? 'requestPayment:fail cancel' : 'requestPayment:fail')
  await reportPayment(provider, order)
}

/** The servers hear of a payment from the payment service; the local stand-in has none, so it hears it from here. */
async function reportPayment(provider: PayProvider, order: string | object) {
  if (!hasLocalServers) return
  const body = JSON.stringify({ provider, order })
  await fetch('/pay/done', { method: 'POST', headers: { 'content-type': 'application/json' }, body }).catch(() => {})
}
