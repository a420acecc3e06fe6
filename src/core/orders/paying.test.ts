import { beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { removeStorage, writeStorage } from '@/platform/storage'
import { Refusal } from '../api/failures'
import type { OrderName, OrderStage } from './order-stages'
import { checkPaid, confirmNotPaid, matchEntryName, mayCancel, payWith } from './paying'
import { paymentFor, PAYMENTS_KEY, setPaymentStatus } from './payments'

const { ask, pay, PaymentFailure, stages } = vi.hoisted(() => ({
  ask: vi.fn(),
  pay: vi.fn(),
  PaymentFailure: class extends Error {
    constructor(readonly isCancelled = false) {
      super()
    }
  },
  stages: {} as Partial<Record<string, OrderStage | Error>>,
}))
vi.mock('@/platform/payment', () => ({ canPay: true, pay, PaymentFailure }))
vi.mock(import('@/platform/dialogs'), async original => ({ ...(await original()), ask }))
vi.mock(import('./order-stages'), async original => ({
  ...(await original()),
  fetchOrderStage: async (order: OrderName) => {
    const stage = stages[order] ?? 'unpaid'
    if (stage instanceof Error) throw stage
    return stage
  },
}))
beforeEach(() => {
  vi.useFakeTimers()
  pay.mockReset()
  ask.mockReset()
  removeStorage(PAYMENTS_KEY)
  for (const name of Object.keys(stages)) delete stages[name]
})

const shops: OrderName[] = ['shop:1', 'shop:2']
const order = async () => 'out_trade_no=1'
const payBoth = () => payWith('alipay', order, shops)
const wordOf = (name: string) => paymentFor(name)?.word

it('passes payment data to Alipay as text, and to WeChat as an object', async () => {
  expect(await payWith('alipay', order)).toBe(true)
  expect(await payWith('wxpay', async () => '{"package":"1"}')).toBe(true)
  expect(pay.mock.calls).toEqual([
    ['alipay', 'out_trade_no=1'],
    ['wxpay', { package: '1' }],
  ])
})

it('opens no payment app if the servers refuse the payment or send no usable payment data', async () => {
  const refused = async () => Promise.reject(new Refusal('订单已关闭'))
  await expect(payWith('alipay', refused, ['shop:1'])).rejects.toThrow('订单已关闭')
  for (const nothing of [null, '', []])
    await expect(payWith('alipay', async () => nothing, ['shop:1'])).rejects.toThrow(Refusal)
  await expect(payWith('wxpay', async () => '订单已关闭', ['shop:1'])).rejects.toThrow(Refusal)
  expect(pay).not.toHaveBeenCalled()
})

const busy = new HttpFailure('request:fail')
it.each([
  ['paid', undefined, 'unpaid', true, 'paid'],
  ['cancelled', new PaymentFailure(true), 'unpaid', false, undefined],
  ['failed', new PaymentFailure(), 'unpaid', false, 'failed'],
  ['failed, and the servers are busy', new PaymentFailure(), busy, false, 'failed'],
  ['failed, but the servers report success', new PaymentFailure(), 'done', true, 'failed'],
  ['cancelled, but one order was paid elsewhere', new PaymentFailure(true), 'half', false, undefined],
] as const)('reports and stores how a payment for two orders ends: %s', async (_, failure, told, isDone, word) => {
  pay.mockImplementationOnce(async () => {
    // The orders are stored by now, as the phone may close the app behind the payment app.
    expect(localStorage.getItem(PAYMENTS_KEY)).toMatch(/shop:1.*shop:2/)
    Object.assign(stages, told === 'half' ? { 'shop:1': 'done' } : { 'shop:1': told, 'shop:2': told })
    if (failure) throw failure
  })
  expect(await payBoth()).toBe(isDone)
  expect(shops.map(wordOf)).toEqual([word, word])
  // Users who cancel need no message.
  expect(ask.mock.calls).toEqual(word === 'failed' && !isDone ? [[{ content: '支付失败', showCancel: false }]] : [])
})

it.each([
  ['closed', false],
  ['done', true],
] as const)('announces a refund if one of two orders was paid too late and the other is %s', async (stage, isPaid) => {
  pay.mockImplementationOnce(async () => void Object.assign(stages, { 'shop:1': 'returned', 'shop:2': stage }))
  expect(await payBoth()).toBe(isPaid)
  expect(ask.mock.calls).toEqual([[{ content: expect.stringContaining('钱会退回'), showCancel: false }]])
  expect(shops.map(wordOf)).toEqual(['paid', 'paid'])
})

it("doesn't pay an order again while its first payment is being confirmed", async () => {
  await payBoth()
  await expect(payBoth()).rejects.toThrow('付款确认中')
  stages['shop:1'] = 'done'
  await expect(payBoth()).rejects.toThrow('其中有订单已经付款')
  stages['shop:2'] = 'done'
  expect(await payBoth()).toBe(true)
  const meanwhile = async () => {
    setPaymentStatus(['shop:3'], 'open')
    return order()
  }
  await expect(payWith('alipay', meanwhile, ['shop:3'])).rejects.toThrow('付款确认中')
  expect(pay).toHaveBeenCalledOnce()
})

it('after a failed payment, warns the user before they pay again or cancel the order', async () => {
  const question = { content: '确定取消订单？' }
  ask.mockResolvedValueOnce(true)
  expect(await mayCancel('shop:1', question)).toBe(true)
  // The button isn't called 取消, as that could mean both answers.
  expect(ask).toHaveBeenLastCalledWith({ ...question, cancelText: '再想想' })

  pay.mockRejectedValueOnce(new PaymentFailure())
  await payBoth()
  ask.mockResolvedValueOnce(true)
  expect(await mayCancel('shop:1', question)).toBe(true)
  expect(ask).not.toHaveBeenLastCalledWith(expect.objectContaining(question))
  stages['shop:1'] = 'closed'
  ask.mockResolvedValueOnce(false)
  await expect(payWith('alipay', order, ['shop:2'])).rejects.toThrow('abort')
  expect(pay).toHaveBeenCalledOnce()

  stages['shop:2'] = 'done'
  await expect(mayCancel('shop:2', question)).rejects.toThrow('付款已经成功')

  // Users who pay again all the same are asked only once.
  stages['shop:2'] = 'unpaid'
  ask.mockReset().mockResolvedValueOnce(true)
  pay.mockRejectedValue(new PaymentFailure(true))
  for (let tap = 0; tap < 2; tap++) expect(await payWith('alipay', order, ['shop:2'])).toBe(false)
  expect(ask).toHaveBeenCalledOnce()
})

it("forgets a payment for two orders when the user says that they haven't paid", async () => {
  setPaymentStatus(['shop:3'], 'open')
  vi.advanceTimersByTime(1)
  setPaymentStatus(shops, 'open')
  ask.mockResolvedValueOnce(true)
  await confirmNotPaid('shop:2')
  expect([...shops, 'shop:3'].map(wordOf)).toEqual([undefined, undefined, 'open'])
})

it('checks by the title and date of a race whether the user has already paid for it', async () => {
  const start = Date.UTC(2026, 11, 24, 11) / 1000
  const place = matchEntryName('环湖夜跑', start)
  await payWith('alipay', order, ['entry:1'], matchEntryName('环湖夜跑', '2026-12-24 19:00'))
  await expect(checkPaid(place)).rejects.toThrow('付款确认中')
  stages['entry:1'] = 'done'
  expect(await checkPaid(place)).toBe(true)
  expect(await checkPaid(matchEntryName('环湖夜跑', start + 7 * 86_400))).toBe(false)
  stages['entry:1'] = 'closed'
  expect(await checkPaid(place)).toBe(false)
})

it('reads payments that an earlier version of the app has stored', () => {
  const until = Date.now() + 60_000
  writeStorage(PAYMENTS_KEY, [
    { person: 0, names: ['shop:1', 'shop:2', 'goods:7'], outcome: 'paid', until },
    { person: 0, names: ['match:3', 'entry:3', 'event:夜跑'], outcome: 'unsure', until },
  ])
  expect(['shop:1', 'shop:2', 'entry:3', 'event:夜跑'].map(wordOf)).toEqual(['paid', 'paid', 'open', undefined])
})
