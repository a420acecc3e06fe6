import { shallowRef } from 'vue'
import { dataOf, Refusal } from '@/core/answers'
import { toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'

/**
 * Takes one tap at a time: further ones do nothing until the first has its reply, or for some ms from the tap.
 * `busy` tells a button to say so. When the network fails, the user is told.
 */
export function once<Values extends unknown[], Result>(run: (...values: Values) => Result, ms = 0) {
  const busy = shallowRef(false)
  const guarded = async (...values: Values): Promise<Awaited<Result> | undefined> => {
    if (busy.value) return undefined
    busy.value = true
    const start = Date.now()
    try {
      return await run(...values)
    } catch (error) {
      if (error instanceof HttpFailure) toast(error.reason)
      throw error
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
  /** Refused when the server's code says so, or when this answers false. */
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
        if (dataOf(await send(row, wanted)) === false) throw new Refusal()
        known = wanted
      }
    } catch (error) {
      if (isOn(row) !== known) show(row, known)
      if (!(error instanceof Refusal)) throw error
      toast(error.message)
    } finally {
      underWay.delete(row)
    }
  }
}
