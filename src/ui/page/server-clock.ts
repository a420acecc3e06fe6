import { computed, onScopeDispose, watch } from 'vue'
import { usePhoneClockLeadMs } from '@/core/api/phone-clock'
import { useNow, useTimeLeft } from './clock'
import type { Content } from './content'

/** The present time (ms) by the servers' clock, or by the phone's until the two have been compared. */
export const serverNow = () => Date.now() - usePhoneClockLeadMs().value

/**
 * The present time (ms) by the servers' clock, updated every second. Use it to decide whether something is open or
 * over, as the phone's clock may be wrong.
 */
export function useServerNow() {
  const ahead = usePhoneClockLeadMs()
  const now = useNow()
  return computed(() => now.value - ahead.value)
}

/** Whole seconds left to pay an order, until a moment (ms) on the servers' clock. */
export function usePaymentTimeLeft(end: () => number) {
  const ahead = usePhoneClockLeadMs()
  return useTimeLeft(() => end() + ahead.value)
}

const DAY_MS = 86_400_000

/**
 * Loads a record again at the next of its moments (ms), for example when a sign-up opens. Moments more than a day away
 * need no timer, as `useContent` loads the record anew each day.
 */
export function useReloadAt<Data>(content: Content<Data>, momentsOf: (data: Data) => readonly number[]) {
  const ahead = usePhoneClockLeadMs()
  let timer: ReturnType<typeof setTimeout> | undefined
  const plan = () => {
    clearTimeout(timer)
    if (!content.data) return
    const spans = momentsOf(content.data).map(moment => moment - serverNow())
    const left = Math.min(...spans.filter(span => span > 0))
    if (left < DAY_MS) timer = setTimeout(content.load, left + 1000)
  }
  watch([() => content.data, ahead], plan, { immediate: true })
  onScopeDispose(() => clearTimeout(timer))
}
