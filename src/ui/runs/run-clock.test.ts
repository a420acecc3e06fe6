import { expect, it, vi } from 'vitest'
import { passedSeconds, useRunClock, type RunClock } from './run-clock'

vi.mock('@/platform/pages', async original => ({ ...(await original<object>()), onUnload: () => {} }))

it('counts no pause as running time', () => {
  vi.useFakeTimers()
  const clock: RunClock = { passed: 0 }
  const { start, stop } = useRunClock(clock, () => {})
  for (const _ of ['first', 'second']) {
    start()
    vi.advanceTimersByTime(10_000)
    stop()
    vi.advanceTimersByTime(60_000)
  }
  vi.useRealTimers()
  expect(passedSeconds(clock)).toBe(20)
})
