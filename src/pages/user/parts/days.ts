export interface Day<Row> {
  /** Without leading zeros. */
  id: string
  rows: Row[]
}

/** Rows by the day of their `createtime` on this phone, in the order in which each day comes first. */
export function byDay<Row extends { createtime: number }>(rows: readonly Row[]): Day<Row>[] {
  const days = new Map<string, Row[]>()
  for (const row of rows) {
    const time = new Date(Number(row.createtime) * 1000)
    // One without a time is shown all the same.
    const day = Number.isNaN(time.getTime())
      ? '更早'
      : [time.getFullYear(), time.getMonth() + 1, time.getDate()].join('-')
    days.set(day, [...(days.get(day) ?? []), row])
  }
  return [...days].map(([id, rows]) => ({ id, rows }))
}
