import { expect, it, vi } from 'vitest'
import { isPast, isSameMoment } from './compare'

it.each([
  ['2026-12-23', true],
  ['2026/12/23 09:00', true],
  ['2026-12-24', false],
  ['2026年12月25日', false],
  ['12-25 周五', false],
  ['12-23', false],
  ['明天', false],
  ['', false],
])('on 24 December 2026, the day %j is past: %j', (day, past) => {
  vi.setSystemTime('2026-12-24T08:00:00+08:00')
  expect(isPast(day)).toBe(past)
})

it.each([
  ['2026-12-24', '2026年12月24日', true],
  ['2026-12-24', '12-24 周四', true],
  ['12月4日', '2026-12-04', true],
  ['2026-12-24', '2026-12-25', false],
  ['2-24', '2026-12-24', false],
  ['2026-12-24 08:00', '2026-12-24 08:00:00', true],
  ['2026-12-24 08:00', '2026-12-24 18:00:00', false],
  ['明天', '2026-12-24', false],
  ['明天', '明天', true],
  [null, '2026-12-24', false],
])('%j and %j are the same moment: %j', (one, other, same) => {
  expect(isSameMoment(one, other)).toBe(same)
})
