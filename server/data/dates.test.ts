// @vitest-environment node
import { afterEach, expect, it, vi } from 'vitest'
import { dateText, dayText, inDays, momentOf, nextWeekday } from './dates'

afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

it.each(['UTC', 'Asia/Shanghai', 'America/New_York'])('uses the city’s time, also in the time zone %s', zone => {
  vi.stubEnv('TZ', zone)
  // In the city, it is Thursday, 7:30. In UTC and in America, it is still Wednesday.
  vi.useFakeTimers({ toFake: ['Date'], now: Date.parse('2026-12-23T23:30:00Z') })

  expect(dateText(new Date())).toBe('2026-12-24 07:30')
  expect(inDays(1, '19:00').toISOString()).toBe('2026-12-25T11:00:00.000Z')
  expect([nextWeekday(4, '8:05'), nextWeekday(5, '8:05')].map(dayText)).toEqual([
    '12月31日 周四 8:05',
    '12月25日 周五 8:05',
  ])
  expect([nextWeekday(6, '8:05', 3), nextWeekday(0, '8:05', 3)].map(dayText)).toEqual([
    '1月2日 周六 8:05',
    '12月27日 周日 8:05',
  ])
  expect(dateText(momentOf('2021-05-16 07:30:00'))).toBe('2021-05-16 07:30')
})
