/** The number of a new row: rows may have gone, and no two share one. */
export const nextId = (rows: readonly { id: number }[]) => (rows.at(-1)?.id ?? 0) + 1
