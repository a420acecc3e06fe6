import { expect, test } from 'vitest'
import { parseRecord } from '@/core/api/records'
import { limitOf } from '../refund/refunds'
import { blankOrder, refundApplicationOf, stateAt } from './shop-orders'

const DAY = 86_400
const config = { cancel: 1, receiving: 7, comment: 15 }

test.each([
  ['waits to be paid', { state: 1, config }, DAY - 1, 1],
  ['is closed once its time is over', { state: '1', config }, DAY, 7],
  ['was paid in time', { state: 2, config }, 9 * DAY, 2],
  ['waits as long as it likes where no time is named', { state: 1 }, 9 * DAY, 1],
])('an order %s', (_, order, later, state) => {
  expect(stateAt({ ...blankOrder, ...order, createtime: 1000 }, 1000 + later)).toBe(state)
})

test('money can be asked back for a line also where the servers write nothing for what it was sent for', () => {
  const line = { id: 1, actual_payment: '59.70', freight_price: null, discount_price: null }
  const order = parseRecord({ goods: [line] }, blankOrder)
  expect(limitOf(refundApplicationOf(order, order.goods[0])).total).toBe(59.7)
})
