import { startOfDay, formatDate, weekdayOf } from '@/core/values/dates'

export interface CalendarDay {
  /** "2026-02-01" */
  date: string
  number: number
  /** Whether the day belongs to a neighbouring month, and only fills up a week of this one. */
  isOutside: boolean
}

const partsOf = (month: string) => month.split('-').map(Number)

/** All weeks that contain days of a month such as "2026-02", each from Sunday to Saturday. */
export function weeksOf(month: string): CalendarDay[][] {
  const [year, number] = partsOf(month)
  const start = -weekdayOf(startOfDay(year, number, 1))
  const days = Number(formatDate(startOfDay(year, number + 1, 0), 'd'))
  return Array.from({ length: Math.ceil((days - start) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, weekday) => {
      const date = formatDate(startOfDay(year, number, start + week * 7 + weekday + 1), 'yyyy-MM-dd')
      return { date, number: Number(date.slice(8)), isOutside: !date.startsWith(month) }
    }),
  )
}

/** The month that is this many months after another one, or before it if the number is negative. */
export function addMonths(month: string, away: number) {
  const [year, number] = partsOf(month)
  return formatDate(startOfDay(year, number + away, 1), 'yyyy-MM')
}
