import { startOfDay, formatDate } from '@/core/values/dates'

/**
 * Returns the texts of each column of a picker. Those of later columns may depend on what is chosen in earlier ones.
 */
export type Columns = (chosen: string[]) => string[][]

const PARTS = {
  yyyy: { unit: '年', from: 1900, to: 2100 },
  MM: { unit: '月', from: 1, to: 12 },
  dd: { unit: '日', from: 1, to: 31 },
  hh: { unit: '时', from: 0, to: 23 },
  mm: { unit: '分', from: 0, to: 59 },
  ss: { unit: '秒', from: 0, to: 59 },
}
type Part = keyof typeof PARTS

const partsOf = (pattern: string) => (pattern.match(/yyyy|MM|dd|hh|mm|ss/g) ?? []) as Part[]
const numbersOf = (text: string) => (text.match(/\d+/g) ?? []).map(Number)

/** Returns picker columns for the parts of a time pattern, such as month and day, and what they show at first. */
export function timeColumns(
  pattern: string,
  value: string | undefined,
  min = startOfDay(1900, 1, 1),
  max = startOfDay(Number(formatDate(Date.now(), 'yyyy')) + 11, 1, 1) - 1,
): { columns: Columns; start: string[] } {
  const parts = partsOf(pattern)
  const label = (part: Part, number: number) => String(number).padStart(part === 'yyyy' ? 4 : 2, '0') + PARTS[part].unit
  const limits = [min, max].map(limit => numbersOf(formatDate(limit, parts.join(' '))))

  const columns: Columns = chosen => {
    const numbers = chosen.map(text => parseInt(text))
    // Whether `min` and `max` limit the next part of the time. They do only while all parts before it are the same as
    // in the limit: months, for example, are limited only in the first and the last year.
    const holds = limits.map(() => true)
    return parts.map((part, at) => {
      const { to, from } = PARTS[part]
      const last = part === 'dd' && at > 1 ? daysIn(numbers[at - 2], numbers[at - 1]) : to
      const first = holds[0] ? limits[0][at] : from
      const end = holds[1] ? Math.min(limits[1][at], last) : last
      const number = Math.min(Math.max(numbers[at], first), end)
      limits.forEach((limit, side) => (holds[side] &&= number === limit[at]))
      return Array.from({ length: end - first + 1 }, (_, step) => label(part, first + step))
    })
  }
  const given = numbersOf(value ?? '')
  const numbers = given.length >= parts.length ? given : numbersOf(formatDate(Date.now(), parts.join(' ')))
  return { columns, start: parts.map((part, at) => label(part, numbers[at])) }
}

/** Writes the chosen texts in the format of the pattern. */
export function timeText(pattern: string, chosen: string[]) {
  const texts = chosen.map(text => text.replace(/\D/g, ''))
  return pattern.replace(/yyyy|MM|dd|hh|mm|ss/g, () => texts.shift() ?? '')
}

const daysIn = (year: number, month: number) => Number(formatDate(startOfDay(year, month + 1, 0), 'd'))
