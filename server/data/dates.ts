/** The city's clock is eight hours ahead of UTC, wherever its servers stand. */
const CITY_OFFSET_MS = 8 * 3_600_000
const DAY_MS = 86_400_000

/** Shifts a date, so that its UTC fields show the city's time. */
const asCityClock = (date: Date) => new Date(date.getTime() + CITY_OFFSET_MS)

/** A time of day in the city, `days` days from today. With it, the sample data is never out of date. */
export function inDays(days: number, time = '00:00'): Date {
  const [hours = 0, minutes = 0] = time.split(':').map(Number)
  const today = Math.floor((Date.now() + CITY_OFFSET_MS) / DAY_MS) * DAY_MS - CITY_OFFSET_MS
  return new Date(today + days * DAY_MS + (hours * 60 + minutes) * 60_000)
}

/** "This week" means today and this many days before it. A week with a fixed first day would be empty on that day. */
export const PAST_WEEK_DAYS = 6

/** The next date on this weekday (0 is Sunday), at least `days` days from today. */
export const nextWeekday = (weekday: number, time: string, days = 1) =>
  inDays(((weekday - weekdayOf(new Date()) - days + 14) % 7) + days, time)

/** The first date on this weekday (0 is Sunday) after the current month, and at least `days` days from today. */
export function nextMonth(weekday: number, time: string, days = 1) {
  const monthOf = (date: Date) => dayOf(date).slice(0, 7)
  const ahead = Array.from({ length: 38 }, (_, at) => inDays(at + days, time))
  return ahead.find(day => monthOf(day) !== monthOf(new Date()) && weekdayOf(day) === weekday)!
}

/** As `inDays`, but a day earlier if the time is still ahead: sample users can't have done anything in the future. */
export function inPastDays(days: number, time: string) {
  const date = inDays(days, time)
  return date > new Date() ? inDays(days - 1, time) : date
}

export const minutesAfter = (date: Date, minutes: number) => new Date(date.getTime() + minutes * 60_000)

/** Parses a time of the city, such as 2026-12-19 08:12:30. Its last parts may be missing. */
export function momentOf(text: string): Date {
  const [year = NaN, month = 1, day = 1, ...clock] = (text.match(/\d+/g) ?? []).map(Number)
  return new Date(Date.UTC(year, month - 1, day, ...clock) - CITY_OFFSET_MS)
}

export const unixSeconds = (date: Date) => Math.floor(date.getTime() / 1000)

/** The date and time in the city, such as 2026-12-19 08:12:30. */
export const timeText = (date: Date) => asCityClock(date).toISOString().slice(0, 19).replace('T', ' ')

/** Hours, minutes and seconds, such as 00:45:12. */
export const durationText = (seconds: number) => new Date(seconds * 1000).toISOString().slice(11, 19)

/** The date and time as the servers write them, such as 2026-12-19 08:12. */
export const dateText = (date: Date) => timeText(date).slice(0, 16)

/** The date in the city, such as 2026-12-19. */
export const dayOf = (date: Date) => timeText(date).slice(0, 10)

/** The hour as a time: 8 becomes 08:00. */
export const clockText = (hour: number) => `${String(hour).padStart(2, '0')}:00`

/** 0 is Sunday. */
export const weekdayOf = (date: Date) => asCityClock(date).getUTCDay()

export const weekdayText = (date: Date) => `周${'日一二三四五六'[weekdayOf(date)]}`

/** The date and time as people read them, such as 12月24日 周四 19:00. */
export function dayText(date: Date) {
  const clock = asCityClock(date)
  const time = `${clock.getUTCHours()}:${timeText(date).slice(14, 16)}`
  return `${clock.getUTCMonth() + 1}月${clock.getUTCDate()}日 ${weekdayText(date)} ${time}`
}
