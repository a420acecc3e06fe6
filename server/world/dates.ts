/** The sample data is always of this week: a moment some days from today. */
export function inDays(days: number, time = '00:00'): Date {
  const [hours, minutes] = time.split(':').map(Number)
  const date = new Date()
  date.setDate(date.getDate() + days)
  date.setHours(hours!, minutes, 0, 0)
  return date
}

/** The next day of that name, today left out. 0 is Sunday. */
export const next = (weekday: number, time: string) => inDays(((weekday - new Date().getDay() + 6) % 7) + 1, time)

export const seconds = (date: Date) => Math.floor(date.getTime() / 1000)

const two = (value: number) => String(value).padStart(2, '0')

/** 2026-12-19 08:12, as the servers write times. */
export const dateText = (date: Date) =>
  `${date.getFullYear()}-${two(date.getMonth() + 1)}-${two(date.getDate())} ${two(date.getHours())}:${two(date.getMinutes())}`

/** 12月24日 周四 19:00, for people. */
export const dayText = (date: Date) =>
  `${date.getMonth() + 1}月${date.getDate()}日 周${'日一二三四五六'[date.getDay()]} ${date.getHours()}:${two(date.getMinutes())}`
