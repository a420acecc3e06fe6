import { expect, it, vi } from 'vitest'
import type { OrderStage } from '@/core/orders/order-stages'
import { readOwedOrders } from './owed'

const stages: Record<string, OrderStage> = {
  'shop:1': 'unpaid',
  'shop:2': 'done',
  'shop:3': 'over',
  'points:4': 'unpaid',
}
vi.mock(import('@/core/orders/order-stages'), async original => ({
  ...(await original()),
  fetchOrderStage: async name => stages[name],
}))
vi.mock('@/core/api/shop', () => ({
  shop: {
    orderSum: async ({ order_id }: { order_id: number }) => ({ order_no: `no ${order_id}`, price: '42.50' }),
    redemption: async () => ({ order_id: 'no 4', order_goods: [{ money: '9.90', score: 0 }] }),
  },
}))
const owedFor = (data: object[]) => readOwedOrders({ data: JSON.stringify(data) }).owed()

it('charges the price that the servers send, whatever price the address contains', async () => {
  const order = { order_id: 1, order_no: 'no 1', price: '42.50' }
  expect(await owedFor([{ order_id: 1, price: 0 }])).toEqual([order])
  expect(await owedFor([{ order_id: 1 }, { order_id: 2, price: '10' }])).toEqual([order])
  expect(await owedFor([{ order_id: 2, price: '10' }])).toEqual([])
  await expect(owedFor([{ order_id: 3, price: '10' }])).rejects.toThrow('订单已关闭')
})

it('recognises an order from the points mall even if it costs no points', async () => {
  expect(await owedFor([{ order_id: 4, branch: 0 }])).toEqual([
    { order_id: 4, order_no: 'no 4', price: '9.90', branch: 0 },
  ])
})
