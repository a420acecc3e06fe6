import { beforeEach, expect, it, vi } from 'vitest'
import { Refusal } from './failures'
import { payWith } from './paying'

const { pay, PaymentFailure } = vi.hoisted(() => ({ pay: vi.fn(), PaymentFailure: class extends Error {} }))
vi.mock('@/platform/payment', () => ({ pay, PaymentFailure }))
beforeEach(() => void pay.mockReset())

it('each payment app gets the order as it takes it', async () => {
  expect(await payWith('alipay', async () => 'out_trade_no=1')).toBe(true)
  expect(await payWith('wxpay', async () => '{"package":"1"}')).toBe(true)
  expect(pay.mock.calls).toEqual([
    ['alipay', 'out_trade_no=1'],
    ['wxpay', { package: '1' }],
  ])
})

it('what the servers refuse or leave out never reaches a payment app', async () => {
  const refused = async () => Promise.reject(new Refusal('订单已关闭'))
  await expect(payWith('alipay', refused)).rejects.toThrow('订单已关闭')
  for (const order of [null, '', []]) await expect(payWith('alipay', async () => order)).rejects.toThrow(Refusal)
  await expect(payWith('wxpay', async () => '订单已关闭')).rejects.toThrow(Refusal)
  expect(pay).not.toHaveBeenCalled()
})

it('whoever gives up has not paid, and a fault of the app is none of theirs', async () => {
  pay.mockRejectedValueOnce(new PaymentFailure())
  expect(await payWith('alipay', async () => 'order')).toBe(false)
  pay.mockRejectedValueOnce(new TypeError())
  await expect(payWith('alipay', async () => 'order')).rejects.toThrow(TypeError)
})
