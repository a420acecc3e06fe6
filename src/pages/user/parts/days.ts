import { formatDate } from '@/core/values/dates'

export interface DayGroup<Row> {
  /** The date without leading zeros, such as "2026-3-7". */
  id: string
  rows: Row[]
}

/** Groups rows by the day of their `createtime`. The days are in the order of their first rows. */
export function groupByDay<Row extends { createtime: number }>(rows: readonly Row[]): DayGroup<Row>[] {
  const days = new Map<string, Row[]>()
  for (const row of rows) {
    // Rows without a time are listed under 更早 (earlier).
    const day = formatDate(Number(row.createtime) * 1000, 'yyyy-M-d') || '更早'
    days.set(day, [...(days.get(day) ?? []), row])
  }
  return [...days].map(([id, rows]) => ({ id, rows }))
}
