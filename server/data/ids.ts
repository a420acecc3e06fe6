/**
 * Returns the id for a new row: one more than the last row has. The number of rows won't do, as some may be removed.
 */
export const nextId = (rows: readonly { id: number }[]) => (rows.at(-1)?.id ?? 0) + 1
