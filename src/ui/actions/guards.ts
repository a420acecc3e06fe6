import { shallowRef } from 'vue'
import { isLeft, renewTop, usePageIfAny } from '@/platform/pages'

/**
 * Takes one tap at a time: further ones do nothing until the first has its reply, or for some ms from the tap.
 * `busy` tells a button to say so. Whoever has left the page by then sees what has come of it where they are.
 */
export function once<Values extends unknown[], Result>(run: (...values: Values) => Result, ms = 0) {
  const busy = shallowRef(false)
  const page = usePageIfAny()
  const guarded = async (...values: Values): Promise<Awaited<Result> | undefined> => {
    if (busy.value) return undefined
    busy.value = true
    const start = Date.now()
    try {
      return await run(...values)
    } finally {
      if (page && isLeft(page)) renewTop()
      const rest = ms - (Date.now() - start)
      if (rest <= 0) busy.value = false
      else if (rest < Infinity) setTimeout(() => (busy.value = false), rest)
    }
  }
  return Object.defineProperty(guarded, 'busy', { get: () => busy.value }) as typeof guarded & {
    readonly busy: boolean
  }
}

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

  return async (row: Row) => {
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
    } finally {
      wishes.delete(row)
      // It was refused, or a list that was on its way has brought the former state.
      if (isOn(row) !== known) show(row, known)
    }
  }
}
