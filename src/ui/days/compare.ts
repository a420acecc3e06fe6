import { formatDate, timeToTimestamp, today } from '@/core/values/dates'

/**
 * Whether a day is over. False if it is written without a year or in words, as by some servers: then it can't be
 * compared.
 */
export const isPast = (day: string) =>
  /^\d{4}\D\d/.test(day) && formatDate(timeToTimestamp(day), 'yyyy-MM-dd') < today()

/** The numbers in a written time. They are the same for 08:00 and 8:00. */
export const comparableNumbers = (text: unknown) => (String(text ?? '').match(/\d+/g) ?? []).map(Number).join()

/**
 * Whether two texts name the same day or time. Servers may write it without the year, or with seconds, in one place and
 * not in another.
 */
export function isSameMoment(one: unknown, other: unknown) {
  const [short, long] = [one, other].map(moment => `,${comparableNumbers(moment)},`).sort((a, b) => a.length - b.length)
  return short === ',,' ? one === other : long.includes(short)
}
