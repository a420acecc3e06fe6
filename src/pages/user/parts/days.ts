import { formatDate } from '@/core/dates'

export interface Day<Row> {
  /** Without leading zeros. */
  id: string
  rows: Row[]
}

/** Rows by the day of their `createtime`, in the order in which each day comes first. */
export function byDay<Row extends { createtime: number }>(rows: readonly Row[]): Day<Row>[] {
  const days = new Map<string, Row[]>()
  for (const row of rows) {
    // One without a time is shown all the same.
    const day = formatDate(Number(row.createtime) * 1000, 'yyyy-M-d') || '更早'
    days.set(day, [...(days.get(day) ?? []), row])
  }
  return [...days].map(([id, rows]) => ({ id, rows }))
}
