import { expect, it } from 'vitest'
import { weeksOf } from './month'

it.each([
  ['five weeks, the last one shared', 2022, 4, 5, '2022-05-01', '2022-06-04'],
  ['six weeks for a month that begins late in one', 2022, 6, 6, '2022-06-26', '2022-08-06'],
  ['four whole weeks', 2026, 1, 4, '2026-02-01', '2026-02-28'],
  ['over the turn of the year', 2026, 11, 5, '2026-11-29', '2027-01-02'],
])('lays out a month: %s', (_, year, month, weeks, first, last) => {
  const days = weeksOf(year, month)
  expect([days.length, days[0][0].date, days.at(-1)!.at(-1)!.date]).toEqual([weeks, first, last])
  expect(days.flat().filter(({ isOutside }) => !isOutside)).toHaveLength(new Date(year, month + 1, 0).getDate())
})
