import { randomUUID } from 'node:crypto'

/** What happens once somebody has paid, by the number in the order text. */
const awaited = new Map<string, () => void>()

/** The text that a payment app takes. Whatever it stands for happens when the app reports it as paid, and once only. */
export function orderText(title: string, yuan: number, onPaid: () => void) {
  const number = randomUUID()
  awaited.set(number, onPaid)
  return new URLSearchParams({ out_trade_no: number, total_amount: yuan.toFixed(2), subject: title }).toString()
}

/** After so many seconds the servers hear of a payment. With real ones that takes a moment, sometimes a minute. */
const NOTICE = Number(process.env.NOTICE ?? 0)

/** Hears from a payment app. It may have got the order text inside of a record. */
export function settle(order: string) {
  const [, number = ''] = /out_trade_no=([\w-]+)/.exec(order) ?? []
  const onPaid = awaited.get(number)
  awaited.delete(number)
  if (NOTICE) setTimeout(() => onPaid?.(), NOTICE * 1000)
  else onPaid?.()
}
