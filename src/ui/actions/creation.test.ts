import { beforeEach, expect, it, vi } from 'vitest'
import { createClient } from '@/core/api/client'
import { Refusal, SignInNeeded } from '@/core/api/failures'
import { startSession } from '@/core/session/session'
import { ask, overlays } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { clearStorage } from '@/platform/storage'
import { createdRecord, useCreation, type Creation } from './creation'

vi.mock(import('@/platform/dialogs'), async original => ({ ...(await original()), ask: vi.fn() }))
const page = vi.hoisted(() => ({ isLeft: false }))
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  usePage: () => ({ route: { path: 'pages/shop/order' } }),
  hasUserLeft: () => page.isLeft,
}))

const HOUR_MS = 3600_000
const lost = () => Promise.reject(new HttpFailure('request:fail 网络连接超时'))
const yes = (data: unknown) => Promise.resolve({ statusCode: 200, header: {}, data: { code: 1, data } })
const server = vi.fn<(call: { fields: Record<string, unknown> }) => ReturnType<typeof yes>>()
const api = createClient({ order: 'POST order what note' }, server, () => '')

/** Fakes a server that stores orders. The replies to the first `unheard` orders get lost. */
function shop(unheard = 0, made: { id: number; what: string }[] = []) {
  server.mockImplementation(({ fields }) => {
    made.push({ id: made.length + 1, what: String(fields.what) })
    return unheard-- > 0 ? lost() : yes(made.at(-1)!.id)
  })
  const order = (more: Partial<Creation<[what: string], number, number>> = {}, note?: string) =>
    useCreation((what: string) => ({
      where: '我的订单',
      by: [what],
      create: () => api.order<number>({ what, note }),
      find: async what => made.findLast(row => row.what === what)?.id,
      ...more,
    }))
  return { made, order }
}

beforeEach(() => {
  clearStorage()
  vi.useRealTimers()
  vi.mocked(ask).mockReset()
  server.mockReset()
  page.isLeft = false
  startSession({ id: 1 }, 'a')
})

it('does not create a second order if the user retries after a lost reply', async () => {
  const { made, order } = shop(1, [{ id: 1, what: '两张票' }])
  await expect(order()('两张票')).rejects.toThrow('先核对')
  expect(await order()('两张票')).toBe(2)
  expect(await order()('两张票')).toBe(3)
  expect([made.length, vi.mocked(ask).mock.calls]).toEqual([3, []])

  server.mockImplementationOnce(lost)
  await expect(order()('两张票')).rejects.toThrow('先核对')
  expect(await order()('两张票')).toBe(4)
})

it('creates one order if the user leaves during a slow look-up, and submits it again', async () => {
  const { made, order } = shop()
  let answer = () => {}
  const slow = new Promise<undefined>(resolve => (answer = () => resolve(undefined)))
  const orders = [order({ reuse: () => slow })('两张票')]
  await new Promise(resolve => setTimeout(resolve))
  orders.push(order()('两张票'), order({}, '自提')('两张票'))
  answer()
  expect([await Promise.all(orders), made.length]).toEqual([[1, 1, undefined], 1])
  expect(vi.mocked(ask).mock.calls).toEqual([
    [expect.objectContaining({ content: expect.stringContaining('已经成功') })],
  ])
})

it('asks before it sends the same order again if the servers have only confirmed the first one meanwhile', async () => {
  const { made, order } = shop()
  const keep = server.getMockImplementation()!
  server.mockImplementation(async call => (await keep(call), yes(null)))
  const orders = [order({ find: undefined })('两张票'), order({ find: undefined })('两张票')]
  expect([await Promise.all(orders), made.length]).toEqual([[null, undefined], 1])
  expect(vi.mocked(ask).mock.calls[0][0]).toMatchObject({ content: expect.stringContaining('已经成功') })
})

it('after a lost reply, tells users who have left the page where to look, as they can’t tap again', async () => {
  const { order } = shop(1)
  page.isLeft = true
  await expect(order()('两张票')).rejects.toThrow('请先到「我的订单」查看')
})

it.each([[null], [''], [[]]])('looks up a new order on the servers if their reply contains only %j', async nothing => {
  const { made, order } = shop(0, [{ id: 1, what: '两张票' }])
  const keep = server.getMockImplementation()!
  server.mockImplementation(async call => (await keep(call), yes(nothing)))
  expect([await order()('两张票'), made.length]).toEqual([2, 2])
  await order({ find: undefined })('两张票')
  expect(overlays.toast?.text).toContain('我的订单')
})

it('does not create a second order if the session expires before the first one could be looked up', async () => {
  const { made, order } = shop()
  const keep = server.getMockImplementation()!
  server.mockImplementation(async call => (await keep(call), yes(null)))
  const find = vi.fn(async () => made.at(-1)?.id)
  find.mockResolvedValueOnce(undefined).mockRejectedValueOnce(new SignInNeeded())
  await expect(order({ find })('两张票')).rejects.toThrow(SignInNeeded)
  expect([await order({ find })('两张票'), made.length]).toEqual([1, 1])
})

it("looks up a new order on the servers if their reply doesn't contain its id", async () => {
  const { made } = shop()
  server.mockImplementation(({ fields }) => (made.push({ id: 5, what: String(fields.what) }), yes('下单成功')))
  const order = useCreation((what: string) => ({
    where: '我的订单',
    by: [what],
    create: () => createdRecord(api.order<{ id: number }>({ what })),
    find: async what => made.find(row => row.what === what),
  }))
  expect(await order('两张票')).toMatchObject({ id: 5 })
})

it('after a lost reply, asks the user before it resends an order that may already have arrived', async () => {
  const { made, order } = shop(0, [{ id: 1, what: '两张票' }])
  const find = vi.fn(async (what: string) => made.findLast(row => row.what === what)?.id)
  find.mockRejectedValueOnce(new HttpFailure('request:fail', '系统繁忙，请稍后再试'))
  server.mockImplementationOnce(lost)
  await expect(order({ find })('两张票')).rejects.toThrow('先核对')
  vi.mocked(ask).mockResolvedValueOnce(true)
  expect([await order({ find })('两张票'), vi.mocked(ask).mock.calls.length]).toEqual([2, 1])
})

it('after a lost reply, asks before it resends an order if the one on the servers may be another user’s', async () => {
  const { made, order } = shop()
  server.mockImplementationOnce(lost)
  await expect(order({ shared: true })('十箱水')).rejects.toThrow('先核对')
  made.push({ id: 1, what: '十箱水' })
  vi.mocked(ask).mockResolvedValueOnce(true)
  expect(await order({ shared: true })('十箱水')).toBe(2)
  expect(ask).toHaveBeenCalledOnce()
})

it('if the reply to an order got lost, asks the user before it sends a changed order', async () => {
  const { made, order } = shop(1)
  await expect(order({}, '送到家')('两张票')).rejects.toThrow()
  expect(await order({}, '自提')('两张票')).toBeUndefined()
  expect(vi.mocked(ask).mock.calls[0][0]).toMatchObject({ content: expect.stringContaining('已经成功') })
  expect(await order({}, '送到家')('两张票')).toBe(1)
  expect([made.length, JSON.stringify({ ...localStorage })]).toEqual([1, expect.not.stringContaining('送到家')])
})

it('asks the user before it repeats a withdrawal of money two hours after a lost reply', async () => {
  const { made, order } = shop(1)
  vi.useFakeTimers({ toFake: ['Date'] })
  await expect(order()('提现 ¥100')).rejects.toThrow()
  vi.setSystemTime(Date.now() + 2 * HOUR_MS)
  vi.mocked(ask).mockResolvedValueOnce(true)
  expect([await order()('提现 ¥100'), made.length]).toEqual([2, 2])

  server.mockImplementationOnce(({ fields }) => (made.push({ id: 3, what: String(fields.what) }), lost()))
  await expect(order({ many: true, unique: true })('一次体测')).rejects.toThrow()
  vi.setSystemTime(Date.now() + 30 * HOUR_MS)
  expect(await order({ many: true, unique: true })('一次体测')).toBe(3)
})

it.each([
  ['orders can’t be looked up', undefined],
  ['the look-up gets no reply', lost],
  ['the look-up throws an error', () => Promise.reject(new TypeError('odd'))],
  ['the servers refuse the look-up', () => Promise.reject(new Refusal('暂无数据'))],
])('after a lost reply, asks the user before it resends the order if %s', async (_, find) => {
  vi.stubGlobal('reportError', () => {})
  const { order } = shop(1)
  await expect(order({ find })('两张票')).rejects.toThrow('没有收到回复')
  vi.mocked(ask).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  expect([await order({ find })('两张票'), await order({ find })('两张票')]).toEqual([undefined, 2])
})

it('if the servers have refused an order, the user can resend it without a confirmation', async () => {
  const { order } = shop()
  server.mockImplementationOnce(() => Promise.reject(new Refusal('名额已满')))
  await expect(order()('两张票')).rejects.toThrow('名额已满')
  expect([await order()('两张票'), vi.mocked(ask).mock.calls]).toEqual([1, []])
})

it('after a lost reply, sends a different comment without asking the user', async () => {
  const { made, order } = shop(1)
  await expect(order({ many: true })('加油')).rejects.toThrow()
  expect(await order({ many: true })('真棒')).toBe(2)
  expect(await order({ many: true })('加油')).toBe(1)
  server.mockImplementationOnce(lost)
  await expect(order()('收到')).rejects.toThrow()
  startSession({ id: 2 }, 'b')
  expect(await order()('收到')).toBe(3)
  expect([made.length, vi.mocked(ask).mock.calls]).toEqual([3, []])
})

it('sends only one order if the user reopens the page and orders again before the servers reply', async () => {
  let reply = () => {}
  const { order } = shop()
  server.mockImplementation(() => new Promise(resolve => (reply = () => resolve(yes(7)))))
  const first = order()('两张票')
  await vi.waitFor(() => expect(server).toHaveBeenCalled())
  page.isLeft = true
  const again = order()('两张票')
  await new Promise(setImmediate)
  reply()
  expect([await first, await again, server.mock.calls.length]).toEqual([7, 7, 1])
  expect(overlays.toast?.text).toContain('我的订单')
})
