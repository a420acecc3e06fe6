import { shallowRef } from 'vue'
import { isLeft, renewTop, usePageIfAny } from '@/platform/pages'

/**
 * Takes one tap at a time: further ones do nothing until the first has its reply, or for some ms from the tap.
 * `busy` tells a button to say so. Whoever has left the page by then sees what has come of it where they are.
 */
export function oneAtATime<Values extends unknown[], Result>(run: (...values: Values) => Result, ms = 0) {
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
