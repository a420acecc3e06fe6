import { expect, test, vi } from 'vitest'

test.each([
  ['the phone’s clock runs normally', 10_000, 10_000, false, 10_000],
  ['the phone’s clock is set back', -3_590_000, 10_000, false, 10_000],
  ['the phone’s clock is set forward while the app is visible', 3_610_000, 10_000, false, 10_000],
  ['the phone sleeps', 600_000, 1000, true, 600_000],
  ['the phone’s clock is set back while the app is hidden', -3_590_000, 10_000, true, 10_000],
])('measures the passed time correctly if %s', async (_, wall, steady, isAway, passed) => {
  const [date, stopwatch] = [vi.spyOn(Date, 'now'), vi.spyOn(performance, 'now')]
  const hidden = vi.spyOn(document, 'hidden', 'get').mockReturnValue(false)
  date.mockReturnValue(1_800_000_000_000)
  stopwatch.mockReturnValue(5000)
  vi.resetModules()
  const { steadyNow } = await import('./steady-clock')
  const before = steadyNow()

  hidden.mockReturnValue(isAway)
  document.dispatchEvent(new Event('visibilitychange'))
  date.mockReturnValue(1_800_000_000_000 + wall)
  stopwatch.mockReturnValue(5000 + steady)
  expect(steadyNow() - before).toBe(passed)
  vi.restoreAllMocks()
})
