import { shallowRef } from 'vue'
import { watchStorage, writeStorage } from '@/platform/storage'
import { isOrderName, type OrderName } from './order-stages'
import { readStorageAs } from '../api/records'
import { session } from '../session/session'

/**
 * Payments that the servers may not know of yet, a row for each order. They are stored before a payment app opens, as
 * the phone may then close this app.
 */
export const PAYMENTS_KEY = 'payments'

/** How long each state of a payment is remembered (ms). */
const REMEMBERED_MS = {
  /**
   * How long a payment is remembered while the payment app has reported nothing yet: users don't stay in that app
   * longer than this.
   */
  open: 15 * 60_000,
  /**
   * How long a failure that the payment app has reported is remembered. During this time, users who pay again are asked
   * first, as the money may have been taken.
   */
  failed: 15 * 60_000,
  /**
   * How long a success that the payment app has reported is remembered. The servers may learn of it late, and the user
   * must not pay again meanwhile.
   */
  paid: 24 * 3600_000,
  /** How long a payment is remembered after the servers confirm it: other pages may have loaded the order before. */
  heard: 15 * 60_000,
}
export type PaymentStatus = keyof typeof REMEMBERED_MS

export interface Payment {
  person: number
  order: OrderName
  /**
   * Name of something that a user orders only once, such as a place in a race. The form for a new order knows this
   * name, but not the earlier order.
   */
  place?: string
  word: PaymentStatus
  /** When the payment got its present state (ms). */
  time: number
}

const payments = shallowRef<readonly Payment[]>([])

const ownId = () => session.vuex_user.id ?? 0
const isRemembered = ({ word, time }: Payment) => Date.now() < time + REMEMBERED_MS[word]

/** The remembered payment of an order. For the name of a place in an event, it is the newest payment for that place. */
export const paymentFor = (name: string) =>
  payments.value.findLast(
    row => row.person === ownId() && (row.order === name || row.place === name) && isRemembered(row),
  )

/** All orders in the same payment as this one, including this one. */
export const ordersPaidWith = (order: OrderName) =>
  payments.value.filter(row => row.person === ownId() && row.time === paymentFor(order)?.time).map(({ order }) => order)

/** Stores `word` as the state of the payments for these orders. Without it, forgets these payments. */
export function setPaymentStatus(orders: readonly OrderName[], word?: PaymentStatus, place?: string) {
  const others = storedPayments().filter(
    row => isRemembered(row) && (row.person !== ownId() || !orders.includes(row.order)),
  )
  const known = orders.map(order => ({ order, place: place ?? paymentFor(order)?.place }))
  const said = word && { person: ownId(), word, time: Date.now() }
  const rows = said ? known.map(row => ({ ...row, ...said })) : []
  writeStorage(PAYMENTS_KEY, [...others, ...rows])
}

/** A row as an earlier version of the app stored it: one for each payment, with the names of all its orders. */
interface FormerPayment {
  names?: string[]
  outcome: PaymentStatus | 'unsure'
  until: number
}

const storedPayments = () =>
  readStorageAs<(Payment & FormerPayment)[]>(PAYMENTS_KEY, [{}]).flatMap(
    ({ names, outcome, until, ...row }): Payment[] => {
      if (!names) return [row]
      const word = outcome === 'unsure' ? 'open' : outcome
      return names.filter(isOrderName).map(order => ({ ...row, order, word, time: until - REMEMBERED_MS[word] }))
    },
  )

const loadPayments = () => (payments.value = storedPayments())
watchStorage(PAYMENTS_KEY, loadPayments)
loadPayments()
