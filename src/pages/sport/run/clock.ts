import { onUnload } from '@/platform/pages'
import type { Run } from './run'

/** Running time, without the pauses. It goes by the wall clock: a phone that slept is not behind. */
export const passedSeconds = ({ passed, since }: Run['clock'], now = Date.now()) =>
  Math.floor((passed + (since === undefined ? 0 : Math.max(0, now - since))) / 1000)

/** Runs a workout's clock and ticks with every full second of it. */
export function useRunClock(clock: Run['clock'], tick: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined

  function next() {
    tick()
    const ms = clock.passed + Date.now() - clock.since!
    timer = setTimeout(next, 1000 - (ms % 1000))
  }

  function halt() {
    clearTimeout(timer)
    timer = undefined
  }
  onUnload(halt)

  return {
    start() {
      halt()
      clock.since ??= Date.now()
      next()
    },
    stop() {
      halt()
      if (clock.since === undefined) return
      clock.passed += Math.max(0, Date.now() - clock.since)
      clock.since = undefined
    },
  }
}
