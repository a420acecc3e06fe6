import { computed } from 'vue'
import { useAhead } from '@/core/server-clock'
import { useNow, useTimeLeft } from './clock'

/** The present time (ms) by the servers' clock, as far as it is known by now. */
export const serverNow = () => Date.now() - useAhead().value

/**
 * The present time (ms) by the servers' clock, once a second: whether something is open or over is theirs to say, however
 * a phone is set.
 */
export function useServerNow() {
  const ahead = useAhead()
  const now = useNow()
  return computed(() => now.value - ahead.value)
}

/** Whole seconds for which an order waits to be paid, until a moment (ms) on the servers' clock. */
export function useHold(end: () => number) {
  const ahead = useAhead()
  return useTimeLeft(() => end() + ahead.value)
}
