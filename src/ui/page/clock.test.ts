import { effectScope } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { timeToTimestamp } from '@/core/values/dates'
import { spanParts, useCountdown, useToday } from './clock'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => void vi.useRealTimers())

it('counts down correctly even if the phone sleeps, and stops its timer when the page closes', () => {
  const scope = effectScope()
  const { left, start } = scope.run(useCountdown)!
  start(60)
  const seen = [left.value]
  vi.advanceTimersByTime(1000)
  seen.push(left.value)
  // The phone slept: no tick came for half a minute.
  vi.setSystemTime(Date.now() + 30_000)
  vi.advanceTimersByTime(1000)
  seen.push(left.value)
  vi.advanceTimersByTime(40_000)
  expect([...seen, left.value]).toEqual([60, 59, 28, 0])
  scope.stop()
  expect(vi.getTimerCount()).toBe(0)
})

it('updates the date at midnight, even if the phone was asleep', () => {
  vi.setSystemTime(timeToTimestamp('2026-12-31 23:59:00'))
  const today = useToday()
  const seen = [today.value]
  vi.advanceTimersByTime(70_000)
  seen.push(today.value)
  vi.setSystemTime(timeToTimestamp('2027-01-02 07:00:00'))
  document.dispatchEvent(new Event('visibilitychange'))
  expect([...seen, today.value]).toEqual(['2026-12-31', '2027-01-01', '2027-01-02'])
})

it('splits a duration into days, hours, minutes and seconds, and a negative one into zeros', () => {
  expect(spanParts(((26 * 60 + 3) * 60 + 4) * 1000 + 999)).toEqual({ days: 1, hours: 2, minutes: 3, seconds: 4 })
  expect(spanParts(-5)).toEqual({ days: 0, hours: 0, minutes: 0, seconds: 0 })
})
