import { describe, expect, it } from 'vitest'
import { timeToTimestamp } from '@/core/values/dates'
import { timeColumns, timeText } from './time-columns'

const ends = (columns: string[][]) => columns.map(texts => `${texts[0]}-${texts.at(-1)}`)
const min = timeToTimestamp('2024-02-10 08:30:00')
const max = timeToTimestamp('2026-05-20 18:00:00')

describe('a time picker', () => {
  it.each([
    ['February of a leap year', 'yyyy-MM-dd', ['2024年', '02月', '11日'], ['2024年-2026年', '02月-12月', '10日-29日']],
    ['February of 2025', 'yyyy-MM-dd', ['2025年', '02月', '01日'], ['2024年-2026年', '01月-12月', '01日-28日']],
    ['the last allowed month', 'yyyy-MM-dd', ['2026年', '05月', '01日'], ['2024年-2026年', '01月-05月', '01日-20日']],
    [
      'the first allowed day',
      'yyyy-MM-dd hh:mm',
      ['2024年', '02月', '10日', '08时', '40分'],
      ['2024年-2026年', '02月-12月', '10日-29日', '08时-23时', '30分-59分'],
    ],
    ['a time without a date', 'hh:mm:ss', ['08时', '00分', '00秒'], ['08时-18时', '30分-59分', '00秒-59秒']],
  ])('offers only valid times for %s', (_, pattern, chosen, expected) => {
    expect(ends(timeColumns(pattern, undefined, min, max).columns(chosen))).toEqual(expected)
  })

  it("opens at the field's current time, and returns the chosen time in the given format", () => {
    const { start } = timeColumns('yyyy-MM-dd hh:mm:00', '2025-3-7 9:05:00')
    expect(timeText('yyyy-MM-dd hh:mm:00', start)).toBe('2025-03-07 09:05:00')
  })
})
