const DAY = 86_400_000

/**
 * Reads a time as the servers write it, "2026-05-01 08:00:00": left to themselves, phones differ on such texts. Without
 * one it is now; where the servers know none, it is no number.
 */
export function timeToTimestamp(text?: string | null) {
  if (text === undefined) return Date.now()
  if (text === null) return NaN
  const [year, month, day, ...clock] = (text.match(/\d+/g) ?? []).map(Number)
  const [hour = 0, minute = 0, second = 0] = clock
  return new Date(year, month - 1, day, hour, minute, second).getTime()
}

/** `formatDate(Date.now(), 'yyyy-MM-dd hh:mm:ss')`; hours count from 0 to 23. A time that nobody knows is a blank. */
export function formatDate(date: Date | number, pattern: string) {
  const time = new Date(date)
  if (Number.isNaN(time.getTime())) return ''
  const parts: Record<string, number> = {
    yyyy: time.getFullYear(),
    MM: time.getMonth() + 1,
    dd: time.getDate(),
    hh: time.getHours(),
    mm: time.getMinutes(),
    ss: time.getSeconds(),
  }
  return pattern.replace(/yyyy|MM|dd|hh|mm|ss/g, part => String(parts[part]).padStart(2, '0'))
}

/**
 * How a time is written wherever no other way is asked for: "今天 08:30", "12月27日 08:30", and with its year when that is
 * another. Takes what the servers send: seconds, whose digits may come as text, a written time, or nothing.
 */
export function momentText(moment?: number | string | null) {
  if (moment == null) return ''
  // Servers also send words, and times without a day: "刚刚", "08:30".
  const isSeconds = typeof moment === 'number' || /^\d{9,}$/.test(moment)
  const time = isSeconds ? Number(moment) * 1000 : /^\d{4}\D/.test(moment) ? timeToTimestamp(moment) : NaN
  if (Number.isNaN(time)) return String(moment)
  const daysAway = Math.round((startOfDay(time) - startOfDay(Date.now())) / DAY)
  const day = ['昨天', '今天', '明天'][daysAway + 1]
  const isThisYear = new Date(time).getFullYear() === new Date().getFullYear()
  return formatDate(time, `${day ?? (isThisYear ? 'MM月dd日' : 'yyyy年MM月dd日')} hh:mm`)
}

const startOfDay = (time: number) => new Date(time).setHours(0, 0, 0, 0)

export const addDayDate = (time: number, days: number) => time + days * DAY

/** The time between two moments: "59", "1:1", "1天0:0:1"; nothing once the later one has passed. */
export function diffdate(from: number, to: number) {
  let rest = Math.max(0, Math.floor((to - from) / 1000))
  // Exactly one of a unit still reads in the smaller one: an hour is "60:0".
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

/** Seconds since 1970 as "2025-03-09 08:05:00" on this phone's clock. */
export const getFormatTime = (seconds: number | string) => formatDate(Number(seconds) * 1000, 'yyyy-MM-dd hh:mm:ss')

/** Minutes and seconds: "01:05", and "125:00" for what takes longer than an hour. */
export const minutesText = (seconds: number) =>
  [Math.floor(seconds / 60), Math.round(seconds % 60)].map(part => String(part).padStart(2, '0')).join(':')

/** What is left until the target, both in ms. Once it has passed, `minutes` is negative. */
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
