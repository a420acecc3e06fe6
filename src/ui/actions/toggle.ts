import { watch } from 'vue'

/** For so long (ms) a list may come that was asked for before the servers were told. */
const LATE = 5000

interface Toggle<Row> {
  isOn(row: Row): boolean
  /** Changes the mark, and the count beside it. */
  show(row: Row, on: boolean): void
  send(row: Row, on: boolean): Promise<unknown>
  /** Where answers bring other records for the same: the one that is shown now. */
  now?(row: Row): Row | undefined
}

/** A like, a follow, a favourite: shows at once, and is put right when the server refuses. */
export function useToggle<Row extends object>({ isOn, show, send, now = row => row }: Toggle<Row>) {
  /** What was last tapped, of rows that the server is being told of. */
  const wishes = new Map<Row, boolean>()
  /** End the watch over what the servers were told last. */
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
    const timer = setTimeout(finish, LATE)
    ends.set(first, () => {
      clearTimeout(timer)
      finish()
    })
  }

  return async (tapped: Row) => {
    /** The record that stood there when it was first tapped. */
    const first = [...wishes.keys(), ...ends.keys()].find(row => now(row) === tapped) ?? tapped
    const row = () => now(first) ?? first
    ends.get(first)?.()
    let known = isOn(row())
    const isUnderWay = wishes.has(first)
    wishes.set(first, !known)
    show(row(), !known)
    if (isUnderWay) return
    try {
      // Somebody who taps on while the server answers means the last state that they saw.
      while (wishes.get(first) !== known) {
        await send(row(), !known)
        known = !known
      }
      guard(first, row, known)
    } finally {
      wishes.delete(first)
      // The change was refused or got lost, or an answer that was on its way has brought the former state.
      if (isOn(row()) !== known) show(row(), known)
    }
  }
}
