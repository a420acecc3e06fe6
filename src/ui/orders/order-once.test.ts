import { expect, it, vi } from 'vitest'
import { createClient } from '@/core/api/client'
import { Refusal } from '@/core/api/failures'
import type { OrderStage } from '@/core/orders/order-stages'
import { HttpFailure } from '@/platform/http'
import { useOrderOnce } from './order-once'

vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  usePage: () => ({ route: { path: 'pages/order' } }),
  useDraft: (start: object) => start,
  hasUserLeft: () => false,
  savePages: () => {},
}))

const stages = vi.hoisted(() => ({ ask: async (): Promise<OrderStage> => 'unpaid' }))
vi.mock(import('@/core/orders/order-stages'), async original => ({
  ...(await original()),
  fetchOrderStage: () => stages.ask(),
}))

it('does not order the same thing twice while the first order is still valid', async () => {
  let count = 0
  const reply = async () => ({ statusCode: 200, header: {}, data: { code: 1, data: `order ${++count}` } })
  const api = createClient({ order: 'POST order pack address' }, reply, () => '')
  let address = '望潮里'
  let stage: OrderStage | Error = 'unpaid'
  stages.ask = async () => {
    if (stage instanceof Error) throw stage
    return stage
  }
  let waiting: string | undefined
  const order = useOrderOnce((pack: string) => ({
    where: '我的订单',
    create: () => api.order<string>({ pack, address }),
    find: async () => waiting,
    waits: true,
    nameOf: id => `points:${id}`,
  }))
  expect(await order('基础包')).toEqual({ orderid: 'order 1', isDone: false })
  expect(await order('基础包')).toEqual({ orderid: 'order 1', isDone: false })
  stage = 'done'
  expect(await order('基础包')).toEqual({ orderid: 'order 1', isDone: true })
  expect(await order('纪念包')).toEqual({ orderid: 'order 2', isDone: false })
  stage = 'over'
  expect(await order('纪念包')).toEqual({ orderid: 'order 3', isDone: false })
  // After a lost reply, the order may still be valid.
  stage = new HttpFailure('request:fail')
  expect(await order('纪念包')).toEqual({ orderid: 'order 3', isDone: false })
  stage = new Refusal('订单不存在')
  expect(await order('纪念包')).toEqual({ orderid: 'order 4', isDone: false })
  stage = 'unpaid'
  address = '新港'
  expect(await order('纪念包')).toEqual({ orderid: 'order 5', isDone: false })
  // An unpaid order from another page or phone is used and remembered: once it is paid, no other one is made.
  address = '望潮里'
  waiting = 'found'
  expect(await order('纪念包')).toEqual({ orderid: 'found', isDone: false })
  waiting = undefined
  stage = 'done'
  expect(await order('纪念包')).toEqual({ orderid: 'found', isDone: true })
})
