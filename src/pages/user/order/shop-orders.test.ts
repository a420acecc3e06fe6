import { expect, test } from 'vitest'
import { blankOrder, stateAt } from './shop-orders'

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
