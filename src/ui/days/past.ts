import { formatDate, timeToTimestamp, today } from '@/core/dates'

/** Whether a day is over. Servers also write days without a year, or in words: of those nobody can tell. */
export const isPast = (day: string) =>
  /^\d{4}\D\d/.test(day) && formatDate(timeToTimestamp(day), 'yyyy-MM-dd') < today()
