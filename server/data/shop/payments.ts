import { randomUUID } from 'node:crypto'

/** By order number: the function to call once the order is paid. */
const paymentHandlers = new Map<string, () => void>()

/**
 * Returns the text with which a payment app pays an order. `onPaid` is called once, when the app reports the payment.
 */
export function orderText(title: string, yuan: number, onPaid: () => void) {
  const number = randomUUID()
  paymentHandlers.set(number, onPaid)
  return new URLSearchParams({ out_trade_no: number, total_amount: yuan.toFixed(2), subject: title }).toString()
}

/** Seconds until the servers learn of a payment. Real servers need a moment, sometimes a minute. */
const REPORT_DELAY_SECONDS = Number(process.env.NOTICE ?? 0)

/** Handles a payment app's report of a payment. `order` is the text from `orderText`, or JSON with that text. */
export function handlePaymentReport(order: string) {
  const [, number = ''] = /out_trade_no=([\w-]+)/.exec(order) ?? []
  const onPaid = paymentHandlers.get(number)
  paymentHandlers.delete(number)
  if (REPORT_DELAY_SECONDS) setTimeout(() => onPaid?.(), REPORT_DELAY_SECONDS * 1000)
  else onPaid?.()
}
