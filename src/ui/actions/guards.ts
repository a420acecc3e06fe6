import { shallowRef } from 'vue'
import { hasUserLeft, refreshTopPage, usePageIfAny } from '@/platform/pages'

/**
 * Wraps an action for a button: further taps do nothing until it has finished, and for at least `ms` after the first.
 * The button can show that it is `busy`. If the user has left the page meanwhile, the page that they see is refreshed.
 */
export function oneAtATime<Values extends unknown[], Result>(run: (...values: Values) => Result, ms = 0) {
  const busy = shallowRef(false)
  const page = usePageIfAny()
  const guarded = async (...values: Values): Promise<Awaited<Result> | undefined> => {
    if (busy.value) return undefined
    busy.value = true
    const start = performance.now()
    try {
      return await run(...values)
    } finally {
      if (page && hasUserLeft(page)) refreshTopPage()
      const rest = ms - (performance.now() - start)
      if (rest <= 0) busy.value = false
      else if (rest < Infinity) setTimeout(() => (busy.value = false), rest)
    }
  }
  return Object.defineProperty(guarded, 'busy', { get: () => busy.value }) as typeof guarded & {
    readonly busy: boolean
  }
}
