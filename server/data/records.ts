/** All lists of records that belong to people. */
export const ownedLists: { rows: { person: number }[]; outliveAccount: boolean }[] = []

/**
 * Makes a list of records that belong to people: `person` is the owner's id. If two accounts are merged, the records of
 * the first go to the second. If an account is deleted, so are its records, unless they `outliveAccount`, as shops,
 * venues or races still need them.
 */
export function recordsOfPeople<Row extends { person: number }>({ outliveAccount = false } = {}) {
  const rows: Row[] = []
  ownedLists.push({ rows, outliveAccount })
  return rows
}
