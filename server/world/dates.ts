/** The city's clock is eight hours ahead of UTC, wherever its servers stand. */
const AHEAD = 8 * 3_600_000
const DAY = 86_400_000

/** To be read by its UTC fields. */
const cityClock = (date: Date) => new Date(date.getTime() + AHEAD)

/** The sample data is always of this week: a moment some days from today. */
export function inDays(days: number, time = '00:00'): Date {
  const [hours = 0, minutes = 0] = time.split(':').map(Number)
  const today = Math.floor((Date.now() + AHEAD) / DAY) * DAY - AHEAD
  return new Date(today + days * DAY + (hours * 60 + minutes) * 60_000)
}

/** So many days before today belong to this week. It has no first day: on that, nobody would have done anything yet. */
export const PAST_WEEK_DAYS = 6

/** The next day of that name, at least so many days from today. 0 is Sunday. */
export const nextWeekday = (weekday: number, time: string, days = 1) =>
  inDays(((weekday - weekdayOf(new Date()) - days + 14) % 7) + days, time)

/** The first day of that name in the month after this one, at least so many days from today. */
export function nextMonth(weekday: number, time: string, days = 1) {
  const monthOf = (date: Date) => dayOf(date).slice(0, 7)
  const ahead = Array.from({ length: 38 }, (_, at) => inDays(at + days, time))
  return ahead.find(day => monthOf(day) !== monthOf(new Date()) && weekdayOf(day) === weekday)!
}

/** As `inDays`, and a day earlier while it has yet to come: nobody has done anything later than now. */
export function lately(days: number, time: string) {
  const date = inDays(days, time)
  return date > new Date() ? inDays(days - 1, time) : date
}

export const minutesAfter = (date: Date, minutes: number) => new Date(date.getTime() + minutes * 60_000)

/** Reads a time as the servers and the app's pages write it: 2026-12-19 08:12:30, with or without its end. */
export function momentOf(text: string): Date {
  const [year = NaN, month = 1, day = 1, ...clock] = (text.match(/\d+/g) ?? []).map(Number)
  return new Date(Date.UTC(year, month - 1, day, ...clock) - AHEAD)
}

export const seconds = (date: Date) => Math.floor(date.getTime() / 1000)

/** 2026-12-19 08:12:30, where seconds are counted. */
export const timeText = (date: Date) => cityClock(date).toISOString().slice(0, 19).replace('T', ' ')

/** 00:45:12 */
export const durationText = (seconds: number) => new Date(seconds * 1000).toISOString().slice(11, 19)

/** 2026-12-19 08:12, as the servers write times. */
export const dateText = (date: Date) => timeText(date).slice(0, 16)

/** 2026-12-19 */
export const dayOf = (date: Date) => timeText(date).slice(0, 10)

/** 8 as 08:00 */
export const clockText = (hour: number) => `${String(hour).padStart(2, '0')}:00`

/** 0 is Sunday. */
export const weekdayOf = (date: Date) => cityClock(date).getUTCDay()

export const weekdayText = (date: Date) => `周${'日一二三四五六'[weekdayOf(date)]}`

/** 12月24日 周四 19:00, for people. */
export function dayText(date: Date) {
  const clock = cityClock(date)
  const time = `${clock.getUTCHours()}:${timeText(date).slice(14, 16)}`
  return `${clock.getUTCMonth() + 1}月${clock.getUTCDate()}日 ${weekdayText(date)} ${time}`
}
