import { expect, it } from 'vitest'
import { ticks } from './chart'

it.each([
  ['no values', [], [0, 0.25, 0.5, 0.75, 1]],
  ['distances', [3.2, 0, 12.4], [0, 5, 10, 15, 20]],
  ['paces that are close together', [5.4, 5.9, 6.3], [5, 5.5, 6, 6.5, 7]],
  ['one value', [8], [0, 2, 4, 6, 8]],
])('draws the grid lines at round numbers if a chart shows %s', (_, values, expected) => {
  expect(ticks(values)).toEqual(expected)
})
