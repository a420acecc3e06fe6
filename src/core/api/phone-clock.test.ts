import { expect, it, vi } from 'vitest'
import { timeToTimestamp } from '../values/dates'
import { fetchPhoneClockLeadMs } from './phone-clock'

it("when the user returns to the app, measures again how far the phone's clock is ahead", async () => {
  const noon = timeToTimestamp('2026-12-24 12:00:00')
  const headers = new Headers({ date: 'Thu, 24 Dec 2026 04:00:00 GMT' })
  vi.stubGlobal('fetch', () => Promise.resolve(new Response('', { headers })))
  const clocks = [noon + 3_600_000, noon]
  const told: number[] = []
  for (const clock of clocks) {
    vi.setSystemTime(clock)
    document.dispatchEvent(new Event('visibilitychange'))
    told.push(await fetchPhoneClockLeadMs())
  }
  expect(told).toEqual([3_600_000, 0])
})
