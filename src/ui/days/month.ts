import { formatDate } from '@/core/dates'

export interface Day {
  /** "2026-02-01" */
  date: string
  number: number
  /** It fills the week of a neighbouring month. */
  isOutside: boolean
}

/** The weeks that a month touches, from Sunday to Saturday; months count from 0. */
export function weeksOf(year: number, month: number): Day[][] {
  const start = -new Date(year, month, 1).getDay()
  const days = new Date(year, month + 1, 0).getDate()
  return Array.from({ length: Math.ceil((days - start) / 7) }, (_, week) =>
    Array.from({ length: 7 }, (_, weekday) => {
      const day = new Date(year, month, start + week * 7 + weekday + 1)
      return { date: formatDate(day, 'yyyy-MM-dd'), number: day.getDate(), isOutside: day.getMonth() !== month }
    }),
  )
}
