import { beforeEach, expect, it, vi } from 'vitest'
import { ask } from '@/platform/dialogs'
import { Refusal } from '@/core/failures'
import { setSession } from '@/core/session'
import { HttpFailure } from '@/platform/http'
import { clearStorage } from '@/platform/storage'
import { useCreation } from './creation'

vi.mock(import('@/platform/dialogs'), async original => ({ ...(await original()), ask: vi.fn() }))
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  usePage: () => ({ route: { path: 'pages/shop/order' } }),
}))

const lost = () => Promise.reject(new HttpFailure('request:fail 网络连接超时'))
beforeEach(() => {
  clearStorage()
  vi.mocked(ask).mockReset()
})

it('looks before it sends again after a lost reply, also on a page opened anew, and sends when nothing is there', async () => {
  const create = vi.fn().mockImplementationOnce(lost).mockImplementationOnce(lost).mockResolvedValue('新订单')
  const find = vi.fn().mockResolvedValueOnce(undefined).mockResolvedValueOnce('旧订单')
  const order = () => useCreation({ create, find, where: '我的订单' })()

  await expect(order()).rejects.toThrow('先查看')
  await expect(order()).rejects.toThrow(HttpFailure)
  expect([find.mock.calls.length, create.mock.calls.length]).toEqual([1, 2])
  expect(await order()).toBe('旧订单')
  expect(create).toHaveBeenCalledTimes(2)
  expect(await order()).toBe('新订单')
  expect(find).toHaveBeenCalledTimes(2)
})

it('sends the first try though nobody can look, and a second only when the user wants it', async () => {
  const create = vi.fn().mockImplementationOnce(lost).mockResolvedValue('新订单')
  const find = vi.fn<() => Promise<string>>().mockImplementationOnce(lost).mockResolvedValue('旧订单')
  const order = useCreation({ create, find, alike: true, where: '我的订单' })
  await expect(order()).rejects.toThrow()
  expect([await order(), create.mock.calls.length]).toEqual([undefined, 1])
  vi.mocked(ask).mockResolvedValueOnce(true)
  expect(await order()).toBe('新订单')
})

it('lets the user decide where nothing can tell, and knows a no for a no', async () => {
  const create = vi.fn().mockRejectedValueOnce(new Refusal('名额已满')).mockImplementationOnce(lost)
  const join = useCreation({ create: create.mockResolvedValue('报名'), where: '我的报名' })
  await expect(join()).rejects.toThrow('名额已满')
  await expect(join()).rejects.toThrow('我的报名')
  vi.mocked(ask).mockResolvedValueOnce(false)
  expect(await join()).toBeUndefined()
  expect(create).toHaveBeenCalledTimes(2)
  vi.mocked(ask).mockResolvedValueOnce(true)
  expect(await join()).toBe('报名')
})

it('sends the first of its kind, and lets the user decide about a lost one, where servers refuse to show an empty list', async () => {
  const find = vi.fn().mockRejectedValue(new Refusal('暂无数据'))
  const create = vi.fn().mockImplementationOnce(lost).mockResolvedValue('登记')
  const book = useCreation({ create, find, alike: true, where: '出库记录' })
  await expect(book()).rejects.toThrow('没有收到回复')
  vi.mocked(ask).mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  expect([await book(), await book()]).toEqual([undefined, '登记'])
  expect(create).toHaveBeenCalledTimes(2)
})

/** Servers that make what they are asked for and then say nothing, once. */
function forgetful() {
  const made = ['去年的两张票']
  const order = (many?: boolean) =>
    useCreation({
      where: '我的订单',
      many,
      alike: true,
      async create(what: string) {
        made.push(what)
        return made.length === 2 ? lost() : what
      },
      find: async what => made.findLast(name => name.endsWith(what)),
    })
  return { made, order }
}

it('looks for what was sent, not for what the form says now, and asks whether both are wanted', async () => {
  const { made, order } = forgetful()
  await expect(order()('两张票')).rejects.toThrow()
  expect(await order()('三张票')).toBeUndefined()
  expect(vi.mocked(ask).mock.calls[0][0]).toMatchObject({ content: expect.stringContaining('已经成功') })
  expect(await order()('两张票')).toBe('两张票')
  expect(made.slice(1)).toEqual(['两张票'])
})

it('holds nobody up who writes one comment after another, and tells nobody of what somebody else has sent', async () => {
  const { made, order } = forgetful()
  await expect(order(true)('加油')).rejects.toThrow()
  expect(await order(true)('真棒')).toBe('真棒')
  await expect(useCreation({ create: lost, where: '我的订单' })()).rejects.toThrow()
  setSession('vuex_user', { id: 2 })
  expect(await order()('加油')).toBe('加油')
  expect([made.slice(1), vi.mocked(ask).mock.calls]).toEqual([['加油', '真棒', '加油'], []])
})

it('waits for what is still on its way from a page that was left', async () => {
  let reply: (made: string) => void
  const create = vi.fn((_what: string) => new Promise<string>(resolve => (reply = resolve)))
  const order = () => useCreation({ create, where: '我的订单' })
  void order()('两张票')
  await vi.waitFor(() => expect(create).toHaveBeenCalled())
  const again = order()('两张票')
  await new Promise(setImmediate)
  reply!('订单')
  expect(await again).toBe('订单')
  expect(create).toHaveBeenCalledOnce()
})
