import { shallowRef } from 'vue'
import { watchStorage, writeStorage } from '@/platform/storage'
import { isOrder, type OrderName } from './order-stages'
import { readKept } from './records'
import { session } from './session'

/**
 * The memory of payments, a row an order: what is known of it here while the servers may not have heard. It goes to the
 * phone before a payment app opens, for the phone may end this one behind it.
 */
export const PAYMENTS_KEY = 'payments'

/** For so many ms each word counts. */
const MEMORY = {
  /** The payment app has said nothing yet. Nobody spends longer there. */
  open: 15 * 60_000,
  /** It says no, and is mostly right: this keeps nobody from paying, but they are asked before. */
  failed: 15 * 60_000,
  /** What was paid is not asked for again because the notice is late. */
  paid: 24 * 3600_000,
  /** The servers know that it is paid. Pages that have yet to ask them, maybe in another tab, don't. */
  heard: 15 * 60_000,
}
export type PaymentWord = keyof typeof MEMORY

export interface Payment {
  person: number
  order: OrderName
  /** What nobody orders twice, such as a place in a race: all that its form knows. */
  place?: string
  word: PaymentWord
  /** When it was said. */
  time: number
}

const payments = shallowRef<readonly Payment[]>([])

const me = () => session.vuex_user.id ?? 0
const counts = ({ word, time }: Payment) => Date.now() < time + MEMORY[word]

/** What is remembered of an order, or of the newest one for a place. */
export const paymentFor = (name: string) =>
  payments.value.findLast(row => row.person === me() && (row.order === name || row.place === name) && counts(row))

/** The orders that were taken to the payment app together with this one. */
export const paidWith = (order: OrderName) =>
  payments.value.filter(row => row.person === me() && row.time === paymentFor(order)?.time).map(({ order }) => order)

/** What is known of these orders from now on; without a word, nothing is. */
export function rememberPayment(orders: readonly OrderName[], word?: PaymentWord, place?: string) {
  const others = stored().filter(row => counts(row) && (row.person !== me() || !orders.includes(row.order)))
  const known = orders.map(order => ({ order, place: place ?? paymentFor(order)?.place }))
  const said = word && { person: me(), word, time: Date.now() }
  const rows = said ? known.map(row => ({ ...row, ...said })) : []
  writeStorage(PAYMENTS_KEY, [...others, ...rows])
}

/** An earlier version kept a row a payment, with the names of all that it was for. */
interface Former {
  names?: string[]
  outcome: PaymentWord | 'unsure'
  until: number
}

const stored = () =>
  readKept<(Payment & Former)[]>(PAYMENTS_KEY, [{}]).flatMap(({ names, outcome, until, ...row }): Payment[] => {
    if (!names) return [row]
    const word = outcome === 'unsure' ? 'open' : outcome
    return names.filter(isOrder).map(order => ({ ...row, order, word, time: until - MEMORY[word] }))
  })

const follow = () => (payments.value = stored())
watchStorage(PAYMENTS_KEY, follow)
follow()
