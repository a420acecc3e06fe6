import { watch } from 'vue'

/** For so long (ms) a list may come that was asked for before the servers were told. */
const LATE = 5000

interface Toggle<Row> {
  isOn(row: Row): boolean
  /** Changes the mark, and the count beside it. */
  show(row: Row, on: boolean): void
  send(row: Row, on: boolean): Promise<unknown>
}

/** A like, a follow, a favourite: shows at once, and is put right when the server refuses. */
export function useToggle<Row extends object>({ isOn, show, send }: Toggle<Row>) {
  /** What was last tapped, of rows that the server is being told of. */
  const wishes = new WeakMap<Row, boolean>()
  /** End the watch over what the servers were told last. */
  const ends = new WeakMap<Row, () => void>()

  function guard(row: Row, told: boolean) {
    const end = watch(
      () => isOn(row),
      on => on !== told && show(row, told),
    )
    ends.set(row, end)
    setTimeout(end, LATE)
  }

  return async (row: Row) => {
    ends.get(row)?.()
    let known = isOn(row)
    const isUnderWay = wishes.has(row)
    wishes.set(row, !known)
    show(row, !known)
    if (isUnderWay) return
    try {
      // Somebody who taps on while the server answers means the last state that they saw.
      while (wishes.get(row) !== known) {
        await send(row, !known)
        known = !known
      }
      guard(row, known)
    } finally {
      wishes.delete(row)
      // It was refused, or a list that was on its way has brought the former state.
      if (isOn(row) !== known) show(row, known)
    }
  }
}
