import { beforeEach, expect, it, vi } from 'vitest'
import { ask } from '@/platform/dialogs'
import { Refusal } from '@/core/failures'
import { HttpFailure } from '@/platform/http'
import { useCreation } from './creation'

vi.mock(import('@/platform/dialogs'), async original => ({ ...(await original()), ask: vi.fn() }))
const drafts = new Map<string, object>()
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  savePages: vi.fn(),
  // As a reload brings it back.
  useDraft: <Draft extends object>(start: Draft, name = '') => {
    const draft = (drafts.get(name) as Draft) ?? { ...start }
    drafts.set(name, draft)
    return draft
  },
}))

const lost = () => Promise.reject(new HttpFailure('request:fail 网络连接超时'))
beforeEach(() => drafts.clear())

it('looks before it sends again after a lost reply, also after a reload, and sends when nothing is there', async () => {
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

it('sends nothing while nobody can look', async () => {
  const create = vi.fn().mockImplementationOnce(lost).mockResolvedValue('新订单')
  const find = vi.fn(lost)
  const order = useCreation({ create, find, where: '我的订单' })
  await expect(order()).rejects.toThrow()
  await expect(order()).rejects.toThrow()
  expect(create).toHaveBeenCalledOnce()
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
