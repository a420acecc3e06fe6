import { formatDate, timeToTimestamp, today } from '@/core/dates'

/** Whether a day is over. Servers also write days without a year, or in words: of those nobody can tell. */
export const isPast = (day: string) =>
  /^\d{4}\D\d/.test(day) && formatDate(timeToTimestamp(day), 'yyyy-MM-dd') < today()

/** What tells a written time from others, however it is written: 08:00 and 8:00 are the same. */
export const figuresOf = (text: unknown) => (String(text ?? '').match(/\d+/g) ?? []).map(Number).join()

/**
 * Servers may write a day or a time in one way where it is chosen, and in another where it is kept: without the year, or
 * down to the second.
 */
export function isSameMoment(one: unknown, other: unknown) {
  const [short, long] = [one, other].map(moment => `,${figuresOf(moment)},`).sort((a, b) => a.length - b.length)
  return short === ',,' ? one === other : long.includes(short)
}
