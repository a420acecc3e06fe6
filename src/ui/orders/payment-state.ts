import { computed, shallowRef } from 'vue'
import { fetchOrderStage, isActiveStage, stageOf, type OrderName, type OrderStage } from '@/core/orders/order-stages'
import { confirmNotPaid } from '@/core/orders/paying'
import { paymentFor, setPaymentStatus, type Payment, type PaymentStatus } from '@/core/orders/payments'
import { useWindow } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import type { OrderState } from './OrderCard.vue'

/** The state of a payment. It is shown instead of the state of its order. */
export interface PaymentState extends OrderState {
  note: string
  isPaid?: true
  /** The servers should have been notified of the payment long ago. */
  isOverdue?: true
  /** Call this if the user says that they haven't paid: the app then no longer waits for the payment. */
  deny?: () => Promise<unknown>
}

const confirming: PaymentState = { text: '付款确认中', look: 'sun', note: '一般不到一分钟就有结果，请不要重复付款' }
const settling: PaymentState = { ...confirming, isPaid: true }
const overdue: PaymentState = { ...settling, note: '已付款，但一直没有收到结果，请联系客服', isOverdue: true }
const returned: PaymentState = { text: '钱会退回', look: 'over', note: '已付款，订单已关闭', isPaid: true }
const taken: PaymentState = { text: '已付款', note: '可以在订单里查看', isPaid: true }
const doubtful: PaymentState = { text: '订单已关闭', look: 'over', note: '如果钱已经扣了，会退回' }

/** What to show for a payment: by what this phone knows of it, and by the stage of the order in the page's data. */
const STATES: Record<PaymentStatus, Partial<Record<OrderStage, PaymentState>>> = {
  open: { unpaid: confirming, closed: doubtful },
  failed: { closed: doubtful },
  paid: { unpaid: settling, closed: returned },
  heard: { unpaid: settling },
}

/**
 * Returns a function that gives the payment state of an order. `status` is that of the order in the page's data;
 * without it, the order is taken for unpaid. Until the servers know of the payment, the page is refreshed regularly.
 */
export function usePaymentState() {
  const window = useWindow()
  return (order: OrderName, status?: string | number) => {
    const payment = paymentFor(order)
    if (!payment) return undefined
    const stage = status === undefined ? 'unpaid' : stageOf(order, status)
    if (stage === 'done' && payment.word !== 'heard') queueMicrotask(() => setPaymentStatus([order], 'heard'))
    return stateOf(payment, stage, window)
  }
}

/**
 * The payment state for a form that doesn't know the order, but only the name of what is ordered. This must be
 * something that nobody orders twice, such as a place in a race.
 */
export function usePaymentByName(nameOf: () => string) {
  const window = useWindow()
  const stage = useContent(
    async () => {
      const payment = paymentFor(nameOf())
      return payment ? fetchOrderStage(payment.order) : 'unpaid'
    },
    { about: nameOf },
  )
  return computed(() => {
    const payment = paymentFor(nameOf())
    if (!payment || (stage.data && !isActiveStage(stage.data))) return undefined
    return stage.data === 'done' ? taken : stateOf(payment, 'unpaid', window)
  })
}

type Window = ReturnType<typeof useWindow>

/** After this time, the servers should have been notified of a payment. */
const OVERDUE_MS = 5 * 60_000

function stateOf({ order, word, time }: Payment, stage: OrderStage, window: Window) {
  void renewalCount.value
  const state = STATES[word][stage]
  if (!state || stage !== 'unpaid') return state
  // Refreshes the page, at first after 3 seconds, and later once a minute.
  const age = Date.now() - time
  renewAfter(Math.min(60_000, Math.max(3000, age)), window)
  if (word === 'paid' && age > OVERDUE_MS) return overdue
  return word === 'open' ? { ...state, deny: () => confirmNotPaid(order).then(() => window.run('renew')) } : state
}

const renewalCount = shallowRef(0)
const waitingWindows = new Set<Window>()
let timer: ReturnType<typeof setTimeout> | undefined
let nextRenewalAt = Infinity

function renewAfter(ms: number, window: Window) {
  waitingWindows.add(window)
  if (Date.now() + ms >= nextRenewalAt) return
  nextRenewalAt = Date.now() + ms
  clearTimeout(timer)
  timer = setTimeout(() => {
    nextRenewalAt = Infinity
    const shown = [...waitingWindows].filter(({ visible }) => visible && !document.hidden)
    waitingWindows.clear()
    // All pages now compute their payment states again. Those that still wait will then call `renewAfter` again.
    renewalCount.value++
    for (const window of shown) window.run('renew')
  }, ms)
}
