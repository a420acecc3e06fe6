import { computed, onScopeDispose, watch } from 'vue'
import { useClockLead } from '@/core/server-clock'
import { useNow, useTimeLeft } from './clock'
import type { Content } from './content'

/** The present time (ms) by the servers' clock, as far as it is known by now. */
export const serverNow = () => Date.now() - useClockLead().value

/**
 * The present time (ms) by the servers' clock, once a second: whether something is open or over is theirs to say, however
 * a phone is set.
 */
export function useServerNow() {
  const ahead = useClockLead()
  const now = useNow()
  return computed(() => now.value - ahead.value)
}

/** Whole seconds for which an order waits to be paid, until a moment (ms) on the servers' clock. */
export function useHold(end: () => number) {
  const ahead = useClockLead()
  return useTimeLeft(() => end() + ahead.value)
}

const DAY = 86_400_000

/**
 * Asks again for what turns at moments (ms) that it names, such as a sign-up that opens, at the next of them. What is
 * more than a day away is planned anew by then.
 */
export function useTurns<Data>(content: Content<Data>, momentsOf: (data: Data) => readonly number[]) {
  const ahead = useClockLead()
  let timer: ReturnType<typeof setTimeout> | undefined
  const plan = () => {
    clearTimeout(timer)
    if (!content.data) return
    const spans = momentsOf(content.data).map(moment => moment - serverNow())
    const left = Math.min(...spans.filter(span => span > 0))
    if (left < DAY) timer = setTimeout(content.load, left + 1000)
  }
  watch([() => content.data, ahead], plan, { immediate: true })
  onScopeDispose(() => clearTimeout(timer))
}
