import { expect, test } from 'vitest'
import { timeComparison } from './util'

const DAY = 86_400_000

test.each([
  [DAY + 3_661_000, { days: 1, hours: 1, minutes: 1, seconds: 1 }],
  [0, { days: 0, hours: 0, minutes: 0, seconds: 0 }],
  [-1, { minutes: -1 }],
  [-3_600_000, { minutes: -1 }],
])('%i ms before the target', (left, expected) => {
  expect(timeComparison(DAY, DAY + left)).toMatchObject(expected)
})
