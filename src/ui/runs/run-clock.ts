import { onUnload } from '@/platform/pages'
import { steadyNow } from '@/platform/steady-clock'
import { twoDigits } from '@/ui/page/clock'

/**
 * Running time without pauses: `passed` is the time (ms) until the latest start, and `since` the moment of that start.
 * In a pause, `since` is undefined.
 */
export interface RunClock {
  passed: number
  since?: number
}

/** The running time in ms, without pauses. It is right even after the phone has slept. */
export const passedMs = ({ passed, since }: RunClock, now = steadyNow()) =>
  passed + (since === undefined ? 0 : Math.max(0, now - since))
export const passedSeconds = (clock: RunClock, now = steadyNow()) => Math.floor(passedMs(clock, now) / 1000)

/** Runs the clock of a workout, and calls `tick` at every full second. */
export function useRunClock(clock: RunClock, tick: () => void) {
  let timer: ReturnType<typeof setTimeout> | undefined

  function next() {
    tick()
    const ms = clock.passed + steadyNow() - clock.since!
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
      clock.since ??= steadyNow()
      next()
    },
    stop() {
      halt()
      if (clock.since === undefined) return
      clock.passed += Math.max(0, steadyNow() - clock.since)
      clock.since = undefined
    },
  }
}

/** Writes the minutes and seconds per kilometre. */
export function paceText(kilometres: number, seconds: number) {
  const pace = Math.round(seconds / kilometres)
  return `${Math.floor(pace / 60)}'${twoDigits(pace % 60)}''`
}

export const clockText = (seconds: number) =>
  [seconds / 3600, (seconds / 60) % 60, seconds % 60].map(part => twoDigits(Math.floor(part))).join(':')
