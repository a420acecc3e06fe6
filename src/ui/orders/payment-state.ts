import { computed, shallowRef } from 'vue'
import { askStage, isStanding, stageOf, type OrderName, type OrderStage } from '@/core/order-stages'
import { deny } from '@/core/paying'
import { paymentFor, rememberPayment, type Payment, type PaymentWord } from '@/core/payments'
import { useWindow } from '@/platform/pages'
import { useContent } from '@/ui/page/content'
import type { OrderState } from './OrderCard.vue'

/** What is shown of a payment in place of the state that its order has. */
export interface PaymentState extends OrderState {
  note: string
  isPaid?: true
  /** The servers should have heard of it long ago. */
  isOverdue?: true
  /** For whoever has paid nothing, and needn't wait. */
  deny?: () => Promise<unknown>
}

const confirming: PaymentState = { text: '付款确认中', look: 'sun', note: '一般不到一分钟就有结果，请不要重复付款' }
const settling: PaymentState = { ...confirming, isPaid: true }
const overdue: PaymentState = { ...settling, note: '已付款，但一直没有收到结果，请联系客服', isOverdue: true }
const returned: PaymentState = { text: '钱会退回', look: 'over', note: '已付款，订单已关闭', isPaid: true }
const taken: PaymentState = { text: '已付款', note: '可以在订单里查看', isPaid: true }
const doubtful: PaymentState = { text: '订单已关闭', look: 'over', note: '如果钱已经扣了，会退回' }

/** By what this phone knows of the payment, and by how the order stands in the page's own data. */
const STATES: Record<PaymentWord, Partial<Record<OrderStage, PaymentState>>> = {
  open: { unpaid: confirming, closed: doubtful },
  failed: { closed: doubtful },
  paid: { unpaid: settling, closed: returned },
  heard: { unpaid: settling },
}

/**
 * What is shown of the payment for an order, given the status in the page's own data; without one it waits to be paid.
 * Until the servers have heard of the payment, the page asks anew for what it shows.
 */
export function usePaymentState() {
  const window = useWindow()
  return (order: OrderName, status?: string | number) => {
    const payment = paymentFor(order)
    if (!payment) return undefined
    const stage = status === undefined ? 'unpaid' : stageOf(order, status)
    if (stage === 'done' && payment.word !== 'heard') queueMicrotask(() => rememberPayment([order], 'heard'))
    return stateOf(payment, stage, window)
  }
}

/** The same for a form that knows no order, only what nobody orders twice. */
export function usePlacePayment(nameOf: () => string) {
  const window = useWindow()
  const stage = useContent(
    async () => {
      const payment = paymentFor(nameOf())
      return payment ? askStage(payment.order) : 'unpaid'
    },
    { about: nameOf },
  )
  return computed(() => {
    const payment = paymentFor(nameOf())
    if (!payment || (stage.data && !isStanding(stage.data))) return undefined
    return stage.data === 'done' ? taken : stateOf(payment, 'unpaid', window)
  })
}

type Window = ReturnType<typeof useWindow>

/** So many ms are enough for any notice that is on its way. */
const PATIENCE = 5 * 60_000

function stateOf({ order, word, time }: Payment, stage: OrderStage, window: Window) {
  void turn.value
  const state = STATES[word][stage]
  if (!state || stage !== 'unpaid') return state
  // Soon at first, then once a minute.
  const age = Date.now() - time
  renewAfter(Math.min(60_000, Math.max(3000, age)), window)
  if (word === 'paid' && age > PATIENCE) return overdue
  return word === 'open' ? { ...state, deny: () => deny(order).then(() => window.run('renew')) } : state
}

const turn = shallowRef(0)
const waiting = new Set<Window>()
let timer: ReturnType<typeof setTimeout> | undefined
let due = Infinity

function renewAfter(ms: number, window: Window) {
  waiting.add(window)
  if (Date.now() + ms >= due) return
  due = Date.now() + ms
  clearTimeout(timer)
  timer = setTimeout(() => {
    due = Infinity
    const shown = [...waiting].filter(({ visible }) => visible && !document.hidden)
    waiting.clear()
    // Works out anew what is shown of each payment: whoever still waits then says so again.
    turn.value++
    for (const window of shown) window.run('renew')
  }, ms)
}
