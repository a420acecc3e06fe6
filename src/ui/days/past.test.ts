import { expect, it, vi } from 'vitest'
import { isPast } from './past'

it.each([
  ['2026-12-23', true],
  ['2026/12/23 09:00', true],
  ['2026-12-24', false],
  ['2026年12月25日', false],
  ['12-25 周五', false],
  ['12-23', false],
  ['明天', false],
  ['', false],
])('of the day %j it says %j on 24 December 2026', (day, past) => {
  vi.setSystemTime('2026-12-24T08:00:00+08:00')
  expect(isPast(day)).toBe(past)
})
