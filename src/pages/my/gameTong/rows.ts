import { evenRefused } from '@/core/failures'
import { takeRows } from '@/core/records'
import { useContent } from '@/ui/page/content'

/** A list of the event pass: it comes whole, and anew whenever somebody comes back. */
export const useRows = <Row extends object>(ask: () => Promise<unknown>) =>
  useContent(async () => takeRows<Row>(await evenRefused(ask())))

/** The stamp of what staff look through. Lists differ in what they take an unknown state for. */
export const stampOf = (state: number | string, unknown: 'waiting' | 'agreed') => {
  const stamp = { 0: 1, 1: 3, 2: 2 }[Number(state)] ?? { waiting: 1, agreed: 3 }[unknown]
  return `/static/my/gameTong/NATstatus${stamp}.png`
}
