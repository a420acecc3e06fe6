import { beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure } from '@/platform/http'
import { removeStorage } from '@/platform/storage'
import { Refusal } from './failures'
import type { OrderName, OrderStage } from './order-stages'
import { mayCancel, payByServers, payWith, settle } from './paying'
import { isConfirming, PAYMENTS } from './payments'

const { ask, pay, PaymentFailure, stages } = vi.hoisted(() => ({
  ask: vi.fn(),
  pay: vi.fn(),
  PaymentFailure: class extends Error {
    constructor(readonly isCancelled = false) {
      super()
    }
  },
  stages: {} as Partial<Record<string, OrderStage>>,
}))
vi.mock('@/platform/payment', () => ({ canPay: true, pay, PaymentFailure }))
vi.mock(import('@/platform/dialogs'), async original => ({ ...(await original()), ask }))
vi.mock(import('./order-stages'), async original => ({
  ...(await original()),
  askStage: async (order: OrderName) => stages[order] ?? 'unpaid',
}))
beforeEach(() => {
  vi.useFakeTimers()
  pay.mockReset()
  removeStorage(PAYMENTS)
  for (const name of Object.keys(stages)) delete stages[name]
})

/** Gives the servers the time that they get to hear of a payment. */
async function settled<Result>(run: Promise<Result>) {
  await vi.advanceTimersByTimeAsync(3000)
  return run
}
const match = ['match:1', 'event:12'] as const
const order = async () => 'out_trade_no=1'

it('each payment app gets the order as it takes it', async () => {
  expect(await settled(payWith('alipay', order, 'match:1'))).toBe(true)
  expect(await settled(payWith('wxpay', async () => '{"package":"1"}', 'match:2'))).toBe(true)
  expect(pay.mock.calls).toEqual([
    ['alipay', 'out_trade_no=1'],
    ['wxpay', { package: '1' }],
  ])
})

it('what the servers refuse or leave out never reaches a payment app', async () => {
  const refused = async () => Promise.reject(new Refusal('订单已关闭'))
  await expect(payWith('alipay', refused, 'match:1')).rejects.toThrow('订单已关闭')
  for (const nothing of [null, '', []])
    await expect(payWith('alipay', async () => nothing, 'match:1')).rejects.toThrow(Refusal)
  await expect(payWith('wxpay', async () => '订单已关闭', 'match:1')).rejects.toThrow(Refusal)
  expect(pay).not.toHaveBeenCalled()
})

it('whoever gives up has not paid, unless the servers know better, and a fault of the app is none of theirs', async () => {
  pay.mockRejectedValue(new PaymentFailure(true))
  expect(await payWith('alipay', order, ...match)).toBe(false)
  expect(isConfirming('event:12')).toBe(false)
  pay.mockImplementationOnce(async () => {
    stages['match:1'] = 'done'
    throw new PaymentFailure()
  })
  expect(await payWith('alipay', order, ...match)).toBe(true)
  pay.mockRejectedValueOnce(new TypeError())
  await expect(payWith('alipay', order, 'match:2')).rejects.toThrow(TypeError)
  expect(isConfirming('match:2')).toBe(false)
})

it('pays once until the servers have heard of it, and remembers that before the payment app opens', async () => {
  pay.mockImplementationOnce(async () => expect(localStorage.getItem(PAYMENTS)).toContain('event:12'))
  expect(await settled(payWith('alipay', order, ...match))).toBe(true)
  for (const name of ['match:1', 'match:2'] as const)
    await expect(payWith('alipay', order, name, 'event:12')).rejects.toThrow('付款确认中')
  stages['match:1'] = 'done'
  expect(await payWith('alipay', order, ...match)).toBe(true)
  expect(isConfirming('event:12')).toBe(false)
  expect(pay).toHaveBeenCalledOnce()
})

it('asks before it pays again what a payment app called failed, for the servers may hear late that it was paid', async () => {
  pay.mockRejectedValueOnce(new PaymentFailure())
  expect(await payWith('alipay', order, ...match)).toBe(false)
  expect(isConfirming('event:12')).toBe(false)
  ask.mockResolvedValueOnce(false)
  await expect(payWith('alipay', order, 'match:2', 'event:12')).rejects.toThrow('abort')
  expect(pay).toHaveBeenCalledOnce()
  stages['match:1'] = 'done'
  expect(await payWith('alipay', order, ...match)).toBe(true)
  expect(pay).toHaveBeenCalledOnce()

  pay.mockRejectedValueOnce(new PaymentFailure())
  await payWith('alipay', order, 'match:3', 'event:13')
  ask.mockResolvedValueOnce(true)
  expect(await settled(payWith('alipay', order, 'match:3', 'event:13'))).toBe(true)
  expect(ask).toHaveBeenCalledTimes(2)
})

it('asks before an order is cancelled or takes the place of another whose payment may come through after all', async () => {
  const question = { content: '确定取消订单？' }
  ask.mockReset()
  expect(await mayCancel('event:12')).toBe(true)
  ask.mockResolvedValueOnce(true)
  expect(await mayCancel('event:12', question)).toBe(true)
  expect(ask).toHaveBeenLastCalledWith(question)

  pay.mockRejectedValueOnce(new PaymentFailure())
  await payWith('alipay', order, ...match)
  ask.mockResolvedValue(false)
  expect(await mayCancel('event:12', question)).toBe(false)
  expect(ask).not.toHaveBeenLastCalledWith(question)
  await expect(settle('event:12')).rejects.toThrow('abort')
  stages['match:1'] = 'done'
  await expect(mayCancel('event:12')).rejects.toThrow('付款已经成功')
})

it('a reply that got lost leaves open whether points were taken, for a while', async () => {
  const lost = async () => Promise.reject(new HttpFailure('request:fail'))
  await expect(payByServers(lost, 'points:1', 'reward:3')).rejects.toThrow(HttpFailure)
  await expect(payByServers(order, 'points:1', 'reward:3')).rejects.toThrow('付款确认中')
  await vi.advanceTimersByTimeAsync(180_000)
  expect(isConfirming('reward:3')).toBe(false)
})
