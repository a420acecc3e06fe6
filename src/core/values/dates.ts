const DAY_MS = 86_400_000
/** How far the city's time is ahead of UTC. The servers write all times in the city's time, wherever the phone is. */
const CITY_OFFSET_MS = 8 * 3_600_000

/** A date whose UTC fields show the city's time. */
const cityClock = (time: number) => new Date(time + CITY_OFFSET_MS)

/** Servers write `null`, 0 or an empty text for a time that they don't know. */
const isUnknown = (moment?: number | string | null): moment is null | 0 | '0' | '' => Number(moment) === 0

/** Whether a time is in seconds since 1970, perhaps as text. */
const isSeconds = (moment: number | string) => typeof moment === 'number' || /^\d{9,}$/.test(moment)

/**
 * Converts a time from the servers to ms. They send seconds, or a text such as "2026-05-01 08:00:00", which phones
 * would read in their own time zone. Without an argument, returns the present time. For an unknown time, returns NaN.
 */
export function timeToTimestamp(moment?: number | string | null) {
  if (moment === undefined) return Date.now()
  if (isUnknown(moment)) return NaN
  if (isSeconds(moment)) return Number(moment) * 1000
  const [year, month, day, ...clock] = (String(moment).match(/\d+/g) ?? []).map(Number)
  const [hour = 0, minute = 0, second = 0] = clock
  return Date.UTC(year, month - 1, day, hour, minute, second) - CITY_OFFSET_MS
}

/**
 * Writes a time as the city's clock shows it: `formatDate(Date.now(), 'yyyy-MM-dd hh:mm:ss')`, or 'M-d h:m' without
 * leading zeros. Hours count from 0 to 23. An unknown time gives an empty text.
 */
export function formatDate(time: number, pattern: string) {
  const clock = cityClock(time)
  if (isUnknown(time) || Number.isNaN(clock.getTime())) return ''
  const parts: Record<string, number> = {
    y: clock.getUTCFullYear(),
    M: clock.getUTCMonth() + 1,
    d: clock.getUTCDate(),
    h: clock.getUTCHours(),
    m: clock.getUTCMinutes(),
    s: clock.getUTCSeconds(),
  }
  return pattern.replace(/yyyy|MM?|dd?|hh?|mm?|ss?/g, part => String(parts[part[0]]).padStart(part.length, '0'))
}

/** "2026-12-24" */
export const today = () => formatDate(Date.now(), 'yyyy-MM-dd')

export const msToTomorrow = () => DAY_MS - ((Date.now() + CITY_OFFSET_MS) % DAY_MS)

/** Returns the day of the week: 0 is Sunday. */
export const weekdayOf = (time: number) => cityClock(time).getUTCDay()

/** The beginning of a day. Months count from 1; day 0 is the last of the month before, month 13 the next January. */
export const startOfDay = (year: number, month: number, day: number) => Date.UTC(year, month - 1, day) - CITY_OFFSET_MS

/**
 * Writes a time from the servers for the user: "今天 08:30", "12月27日 08:30", or with the year if it isn't this year.
 * Accepts seconds or text. An unknown time gives an empty text.
 */
export function momentText(moment?: number | string | null) {
  if (moment === undefined || isUnknown(moment)) return ''
  // Some servers send a finished text, such as "刚刚" or "08:30". It is returned as it is.
  const time = isSeconds(moment) || /^\d{4}\D/.test(String(moment)) ? timeToTimestamp(moment) : NaN
  if (Number.isNaN(time)) return String(moment)
  const daysAway = dayNumber(time) - dayNumber(Date.now())
  const day = ['昨天', '今天', '明天'][daysAway + 1]
  const isThisYear = formatDate(time, 'yyyy') === formatDate(Date.now(), 'yyyy')
  return formatDate(time, `${day ?? (isThisYear ? 'MM月dd日' : 'yyyy年MM月dd日')} hh:mm`)
}

const dayNumber = (time: number) => Math.floor((time + CITY_OFFSET_MS) / DAY_MS)

export const addDayDate = (time: number, days: number) => time + days * DAY_MS

/** The time between two moments: "59", "1:1", "1天0:0:1"; an empty text once `to` is reached. */
export function diffdate(from: number, to: number) {
  let rest = Math.max(0, Math.floor((to - from) / 1000))
  // Exactly one day, hour or minute is written in the next smaller unit: an hour as "60:0", a minute as "60".
  const whole = (unit: number) => {
    const count = rest > unit ? Math.floor(rest / unit) : 0
    rest -= count * unit
    return count
  }
  const counts = [whole(86_400), whole(3600), whole(60), rest]
  const first = counts.findIndex(Boolean)
  return first < 0
    ? ''
    : counts
        .map((count, index) => count + ['天', ':', ':', ''][index])
        .slice(first)
        .join('')
}

/** Seconds since 1970 as "2025-03-09 08:05:00". */
export const getFormatTime = (seconds: number | string) => formatDate(Number(seconds) * 1000, 'yyyy-MM-dd hh:mm:ss')

/** Writes seconds as minutes and seconds: "01:05". Hours are written as minutes, too: "125:00". */
export const minutesText = (seconds: number) =>
  [Math.floor(seconds / 60), Math.round(seconds % 60)].map(part => String(part).padStart(2, '0')).join(':')

/** Returns the time from `now` to `target`, which are both in ms. Once the target has passed, `minutes` is negative. */
export function timeComparison(now: number, target: number) {
  const left = Math.floor((target - now) / 1000)
  if (left < 0) return { days: 0, hours: 0, minutes: -1, seconds: 0 }
  return {
    days: Math.floor(left / 86400),
    hours: Math.floor(left / 3600) % 24,
    minutes: Math.floor(left / 60) % 60,
    seconds: left % 60,
  }
}
