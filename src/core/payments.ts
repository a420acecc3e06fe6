import { onScopeDispose, shallowRef } from 'vue'
import { createEvents } from '@/platform/events'
import { watchStorage, writeStorage } from '@/platform/storage'
import { inBackground } from './failures'
import { askStage, isKnown, type OrderName, type OrderStage } from './order-stages'
import { readKept } from './records'
import { session } from './session'

/**
 * The memory of payments. It goes to the phone before a payment app opens, for the phone may end the app behind it, and
 * lasts until the servers have said what came of the payment.
 */
export const PAYMENTS = 'payments'

/** The order, by which the servers are asked, and all else that nobody pays or orders anew meanwhile. */
export type Names = [OrderName, ...string[]]

interface Payment {
  person: number
  names: Names
  outcome: keyof typeof MEMORY
  /** From then on (ms) the servers' word counts, whatever it is. */
  until: number
}

/** For so many ms a payment is remembered, by what is known of it. */
const MEMORY = {
  /** The payment app is open and has not answered: nobody spends longer there. */
  open: 15 * 60_000,
  /** Nobody can say. Servers hear of a payment sooner, and whoever has paid nothing wants to go on. */
  unsure: 2 * 60_000,
  /** The payment app says no, and is mostly right: this keeps nobody from paying, but they are asked before. */
  failed: 2 * 60_000,
  /** What was paid is not asked for again because the notice is late. */
  paid: 24 * 3600_000,
}

const payments = shallowRef<readonly Payment[]>([])
const confirmed = createEvents()

const me = () => session.vuex_user.id ?? 0
const own = () => payments.value.filter(({ person }) => person === me())
const paymentFor = (name: string) => own().find(({ names }) => names.includes(name))

/** Whether a payment for it waits to be confirmed: then it is neither paid nor cancelled nor ordered anew. */
export const isConfirming = (name: string) => !!paymentFor(name) && !failedFor(name)

/** The names of a payment for it that has failed, as far as the payment app knows. */
export function failedFor(name: string) {
  const payment = paymentFor(name)
  return payment?.outcome === 'failed' ? payment.names : undefined
}

/** Tells a page how an order stands once the servers have said what came of its payment; without a name, any order. */
export const useConfirmed = (hear: (stage: OrderStage) => void, name = '') => onScopeDispose(confirmed.on(name, hear))

const stored = () => readKept<Payment[]>(PAYMENTS, [{}]).filter(({ names }) => Array.isArray(names))
const write = (change: (all: Payment[]) => Payment[]) => writeStorage(PAYMENTS, change(stored()))

export function remember(names: Names, outcome: Payment['outcome']) {
  const payment: Payment = {
    person: me(),
    names,
    outcome,
    until: Date.now() + MEMORY[isKnown(names[0]) ? outcome : 'unsure'],
  }
  forget(names)
  write(all => [...all, payment])
}

export const forget = ([order]: Names) =>
  write(all => all.filter(({ person, names }) => person !== me() || names[0] !== order))

/** Asks the servers how the order stands for which a payment is remembered, and forgets that once they know. */
export async function confirm(name: string) {
  const payment = paymentFor(name)
  if (!payment) return undefined
  const stage = await askStage(payment.names[0])
  if (stage !== 'unpaid' || payment.until < Date.now()) forget(payment.names)
  return stage
}

let timer: ReturnType<typeof setTimeout> | undefined

/** Asks again as long as something is unclear: soon at first, then once a minute. */
function plan(seconds = 3) {
  clearTimeout(timer)
  if (!payments.value.length) return
  timer = setTimeout(async () => {
    const asked = document.hidden ? [] : own().filter(({ outcome }) => outcome !== 'open')
    await Promise.all(asked.map(({ names }) => inBackground(() => tell(names))))
    plan(Math.min(seconds * 1.2, 60))
  }, seconds * 1000)
}

async function tell(names: Names) {
  const stage = await confirm(names[0])
  if (stage && !paymentFor(names[0])) for (const name of [...names, '']) confirmed.emit(name, stage)
}

function follow() {
  payments.value = stored()
  plan()
}
watchStorage(PAYMENTS, follow)
follow()
document.addEventListener('visibilitychange', () => plan())
// Whoever is back in an app that was ended has left the payment app, and nobody knows what was done there.
if (payments.value.some(({ outcome }) => outcome === 'open'))
  write(all =>
    all.map(one =>
      one.outcome === 'open'
        ? { ...one, outcome: 'unsure', until: Math.min(Date.now(), one.until) + MEMORY.unsure }
        : one,
    ),
  )
