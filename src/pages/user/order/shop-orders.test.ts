import { expect, test } from 'vitest'
import { parseRecord } from '@/core/api/records'
import { refundLimitOf } from '../refund/refunds'
import { blankOrder, refundApplicationOf, stateAt } from './shop-orders'

const DAY = 86_400
const config = { cancel: 1, receiving: 7, comment: 15 }

test.each([
  ['unpaid before the deadline', { state: 1, config }, DAY - 1, 1],
  ['unpaid at the deadline', { state: '1', config }, DAY, 7],
  ['paid in time', { state: 2, config }, 9 * DAY, 2],
  ['unpaid without a deadline', { state: 1 }, 9 * DAY, 1],
])('closes an order only if it is still unpaid at its deadline: %s', (_, order, later, state) => {
  expect(stateAt({ ...blankOrder, ...order, createtime: 1000 }, 1000 + later)).toBe(state)
})

test('computes the possible refund for goods even if the servers send no freight price', () => {
  const line = { id: 1, actual_payment: '59.70', freight_price: null, discount_price: null }
  const order = parseRecord({ goods: [line] }, blankOrder)
  expect(refundLimitOf(refundApplicationOf(order, order.goods[0])).total).toBe(59.7)
})
