import { effect } from 'vue'
import { beforeEach, expect, it, vi } from 'vitest'
import { paymentFor, PAYMENTS_KEY, setPaymentStatus, type PaymentStatus } from '@/core/orders/payments'
import { removeStorage } from '@/platform/storage'
import { usePaymentState } from './payment-state'

const window = vi.hoisted(() => ({ visible: true, run: vi.fn() }))
vi.mock(import('@/platform/pages'), async original => ({ ...(await original()), useWindow: () => window as never }))
vi.useFakeTimers()
beforeEach(() => {
  removeStorage(PAYMENTS_KEY)
  vi.runOnlyPendingTimers()
})

const [UNPAID, PAID, CLOSED, REFUNDED] = [0, 1, 6, 4]
it.each<[PaymentStatus | undefined, number, string | undefined]>([
  [undefined, UNPAID, undefined],
  ['open', UNPAID, '付款确认中, 我没有付款'],
  ['open', CLOSED, '订单已关闭'],
  ['failed', UNPAID, undefined],
  ['paid', UNPAID, '付款确认中'],
  ['paid', CLOSED, '钱会退回'],
  ['paid', REFUNDED, undefined],
  ['paid', PAID, undefined],
  // The servers have confirmed the payment, but the page still shows older data.
  ['heard', UNPAID, '付款确认中'],
  ['heard', CLOSED, undefined],
])('for the payment status %s and the order status %i, shows: %s', (word, status, shown) => {
  if (word) setPaymentStatus(['field:1'], word)
  const state = usePaymentState()('field:1', status)
  expect(state && state.text + (state.deny ? ', 我没有付款' : '')).toBe(shown)
})

it('tells the user to contact support if a payment is still not confirmed after six minutes', () => {
  setPaymentStatus(['shop:1'], 'paid')
  const note = () => usePaymentState()('shop:1')?.note
  expect(note()).toContain('不到一分钟')
  vi.advanceTimersByTime(6 * 60_000)
  expect(note()).toContain('客服')
})

it('refreshes the visible page less and less often until the servers have confirmed the payment', async () => {
  setPaymentStatus(['shop:1', 'shop:2'], 'paid')
  const paymentState = usePaymentState()
  let status = 1
  effect(() => ['shop:1', 'shop:2'].map(order => paymentState(order as 'shop:1', status)))
  const asked = (seconds: number) => {
    window.run.mockClear()
    vi.advanceTimersByTime(seconds * 1000)
    return window.run.mock.calls.length
  }
  expect(asked(3)).toBe(1)
  expect(asked(300)).toBeLessThan(12)
  expect(asked(60)).toBe(1)
  window.visible = false
  expect(asked(120)).toBe(0)
  window.visible = true
  status = 2
  asked(60)
  expect(asked(300)).toBe(0)
  await Promise.resolve()
  expect(paymentFor('shop:1')?.word).toBe('heard')
})
