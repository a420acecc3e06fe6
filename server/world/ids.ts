/** Returns the id for a new row. It can't be the number of rows, as some may have been removed. */
export const nextId = (rows: readonly { id: number }[]) => (rows.at(-1)?.id ?? 0) + 1
