import { computed, ref } from 'vue'
import { useNow, useTimeLeft } from './clock'

/** By how much the phone's clock is ahead of the servers', in ms: some people set theirs so, others never. */
const ahead = ref(0)
let compared: Promise<void> | undefined

/** Every web server says what time it is, in whole seconds. */
async function compareClocks() {
  const sent = Date.now()
  const { headers } = await fetch('/', { method: 'HEAD', cache: 'no-store' })
  // One that was kept on the way also says for how long.
  const told = Date.parse(headers.get('date') ?? '') + Number(headers.get('age')) * 1000
  const difference = (sent + Date.now()) / 2 - told
  if (Math.abs(difference) > 5000) ahead.value = difference
}

function useAhead() {
  // Without a network nothing can be entered or paid.
  compared ??= compareClocks().catch(() => void (compared = undefined))
  return ahead
}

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
