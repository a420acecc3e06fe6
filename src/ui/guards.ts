import { shallowRef } from 'vue'

/**
 * Takes one tap at a time: further ones do nothing until the first has its reply, or for some ms from the tap.
 * `busy` tells a button to say so.
 */
export function once<Values extends unknown[], Result>(run: (...values: Values) => Result, ms = 0) {
  const busy = shallowRef(false)
  const guarded = async (...values: Values): Promise<Awaited<Result> | undefined> => {
    if (busy.value) return undefined
    busy.value = true
    const start = Date.now()
    try {
      return await run(...values)
    } finally {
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
  const underWay = new WeakSet<Row>()

  return async (row: Row) => {
    let known = isOn(row)
    show(row, !known)
    if (underWay.has(row)) return
    underWay.add(row)
    try {
      // Somebody who taps on while the server answers means the last state that they saw.
      while (isOn(row) !== known) {
        const wanted = isOn(row)
        await send(row, wanted)
        known = wanted
      }
    } catch (error) {
      if (isOn(row) !== known) show(row, known)
      throw error
    } finally {
      underWay.delete(row)
    }
  }
}
