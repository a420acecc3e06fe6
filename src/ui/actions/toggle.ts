import { watch } from 'vue'

/** A list that was requested before a change may arrive up to this long after it, and show the old state. */
const OUTDATED_REPLIES_MS = 5000

interface Toggle<Row> {
  isOn(row: Row): boolean
  /** Shows the row as on or off, and changes the number beside it, such as that of its likes. */
  show(row: Row, on: boolean): void
  send(row: Row, on: boolean): Promise<unknown>
  /** Returns the record that the page now shows for this row. Needed only if replies replace the records. */
  now?(row: Row): Row | undefined
}

/**
 * Turns a like, a follow or a favourite on or off. The page shows it at once, and takes it back if the request fails.
 */
export function useToggle<Row extends object>({ isOn, show, send, now = row => row }: Toggle<Row>) {
  /** For each row with a request under way: whether the user wants the like, follow or favourite to be on. */
  const wanted = new Map<Row, boolean>()
  /**
   * For each row that was changed lately: stops the watch that corrects the row if an outdated reply changes it back.
   */
  const ends = new Map<Row, () => void>()

  function guard(first: Row, row: () => Row, told: boolean) {
    const end = watch(
      () => isOn(row()),
      on => on !== told && show(row(), told),
    )
    const finish = () => {
      end()
      ends.delete(first)
    }
    const timer = setTimeout(finish, OUTDATED_REPLIES_MS)
    ends.set(first, () => {
      clearTimeout(timer)
      finish()
    })
  }

  return async (tapped: Row) => {
    /** The record that this row had at the first tap. Since then, a reply may have replaced it. */
    const first = [...wanted.keys(), ...ends.keys()].find(row => now(row) === tapped) ?? tapped
    const row = () => now(first) ?? first
    ends.get(first)?.()
    let known = isOn(row())
    const isUnderWay = wanted.has(first)
    wanted.set(first, !known)
    show(row(), !known)
    if (isUnderWay) return
    try {
      // If the user taps again during the request, only the last state counts.
      while (wanted.get(first) !== known) {
        await send(row(), !known)
        known = !known
      }
      guard(first, row, known)
    } finally {
      wanted.delete(first)
      // Corrects what the page shows if the request has failed, or an outdated reply has brought back the old state.
      if (isOn(row()) !== known) show(row(), known)
    }
  }
}
