import { expect, it, vi } from 'vitest'
import { Refusal } from '@/core/failures'
import type { OrderStage } from '@/core/order-stages'
import { useOrderOnce } from './order-once'

vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  usePage: () => ({ route: { path: 'pages/order' } }),
  useDraft: (start: object) => start,
  savePages: () => {},
}))

it('orders once, and again only when that is over or something else is wanted', async () => {
  let count = 0
  let stage: OrderStage | Refusal = 'unpaid'
  const order = useOrderOnce({
    where: '我的订单',
    create: async (_pack: string) => `order ${++count}`,
    stageOf: async () => {
      if (stage instanceof Refusal) throw stage
      return stage
    },
  })
  expect(await order('基础包')).toEqual({ orderid: 'order 1', isDone: false })
  expect(await order('基础包')).toEqual({ orderid: 'order 1', isDone: false })
  stage = 'done'
  expect(await order('基础包')).toEqual({ orderid: 'order 1', isDone: true })
  expect(await order('纪念包')).toEqual({ orderid: 'order 2', isDone: false })
  stage = 'over'
  expect(await order('纪念包')).toEqual({ orderid: 'order 3', isDone: false })
  stage = new Refusal('订单不存在')
  expect(await order('纪念包')).toEqual({ orderid: 'order 4', isDone: false })
})
