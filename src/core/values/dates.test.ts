import { expect, test, vi } from 'vitest'
import {
  diffdate,
  formatDate,
  momentText,
  msToTomorrow,
  timeComparison,
  timeToTimestamp,
  today,
  weekdayOf,
} from './dates'

const DAY_SECONDS = 86_400

test.each([
  [-5, ''],
  [0, ''],
  [59, '59'],
  [60, '60'],
  [61, '1:1'],
  [3600, '60:0'],
  [3601, '1:0:1'],
  [DAY_SECONDS, '24:0:0'],
  [DAY_SECONDS + 1, '1天0:0:1'],
  [DAY_SECONDS + 3661, '1天1:1:1'],
])('writes a time span of %i seconds as "%s"', (seconds, text) => {
  expect(diffdate(1000, 1000 + seconds * 1000 + (seconds > 0 ? 999 : 0))).toBe(text)
})

test.each(['Asia/Tokyo', 'America/New_York'])("uses the city's time even if the time zone of the phone is %s", zone => {
  vi.stubEnv('TZ', zone)
  for (const moment of ['2026-12-24 00:30:00', 1_798_043_400, '1798043400'])
    expect(timeToTimestamp(moment)).toBe(Date.UTC(2026, 11, 23, 16, 30))
  vi.setSystemTime(timeToTimestamp('2026-12-24 00:30:00'))
  expect([today(), weekdayOf(Date.now()), msToTomorrow()]).toEqual(['2026-12-24', 4, 23.5 * 3_600_000])
  expect(formatDate(Date.now(), 'yyyy-M-d h:m')).toBe('2026-12-24 0:30')
  vi.useRealTimers()
  vi.unstubAllEnvs()
})

test.each([
  ['2026-05-01 08:03:09', '2026-05-01 08:03:09'],
  ['2026/5/1 8:03', '2026-05-01 08:03:00'],
  ['2026-05-01', '2026-05-01 00:00:00'],
  ['2026-05-01T08:03:09', '2026-05-01 08:03:09'],
])('reads the time %s', (text, time) => {
  expect(formatDate(timeToTimestamp(text), 'yyyy-MM-dd hh:mm:ss')).toBe(time)
})

test('converts an unreadable or missing time to NaN, and writes it as an empty text', () => {
  expect(timeToTimestamp('待定')).toBeNaN()
  for (const nothing of [null, 0, '0', '']) expect(timeToTimestamp(nothing)).toBeNaN()
  for (const time of [timeToTimestamp(''), 0]) expect(formatDate(time, 'yyyy-MM-dd')).toBe('')
})

test.each([
  ['2027-01-01 08:30:00', '今天 08:30'],
  ['2026-12-31 23:59:59', '昨天 23:59'],
  ['2027-01-02 00:00:00', '明天 00:00'],
  ['2027-01-03 07:00:00', '01月03日 07:00'],
  ['2026-12-30 07:00:00', '2026年12月30日 07:00'],
  [timeToTimestamp('2027-01-01 08:30:00') / 1000, '今天 08:30'],
  [`${timeToTimestamp('2027-01-01 08:30:00') / 1000}`, '今天 08:30'],
  ['待定', '待定'],
  ['08:30', '08:30'],
  [null, ''],
  [0, ''],
])('on 1 January 2027, writes the time %s as "%s"', (moment, text) => {
  vi.setSystemTime(timeToTimestamp('2027-01-01 12:00:00'))
  expect(momentText(moment)).toBe(text)
  vi.useRealTimers()
})

test.each([
  [1000 * (DAY_SECONDS + 3661), { days: 1, hours: 1, minutes: 1, seconds: 1 }],
  [0, { days: 0, hours: 0, minutes: 0, seconds: 0 }],
  [-1, { minutes: -1 }],
  [-3_600_000, { minutes: -1 }],
])('splits the time until a target into days, hours, minutes and seconds: %i ms left', (left, expected) => {
  expect(timeComparison(5000, 5000 + left)).toMatchObject(expected)
})
