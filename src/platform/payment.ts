import { hasMockServer, simulatePhone } from './mock-phone'

const APP_NAMES = { alipay: '支付宝', wxpay: '微信支付' }

export type PayProvider = keyof typeof APP_NAMES

/** No browser can pass an order to a payment app: there are only sample payments, with the mock server. */
export const canPay = hasMockServer

/** Thrown if a payment has failed or was cancelled. */
export class PaymentFailure extends Error {
  constructor(readonly errMsg: string) {
    super(errMsg)
  }

  get isCancelled() {
    return this.errMsg.endsWith('cancel')
  }
}

/**
 * Opens a payment app to pay an order, and resolves when it is paid. `order` comes from the servers, as the text or
 * record that the payment app expects.
 */
export async function pay(provider: PayProvider, order: string | object): Promise<void> {
  const answer = await simulatePhone(APP_NAMES[provider], ['支付成功', '支付失败'])
  if (answer !== 0) throw new PaymentFailure(answer < 0 ? 'requestPayment:fail cancel' : 'requestPayment:fail')
  await reportPayment(provider, order)
}

/** Tells the mock server that an order is paid. Real servers hear it from the payment service. */
async function reportPayment(provider: PayProvider, order: string | object) {
  if (!hasMockServer) return
  const body = JSON.stringify({ provider, order })
  await fetch('/pay/done', { method: 'POST', headers: { 'content-type': 'application/json' }, body }).catch(() => {})
}
