import { computed, onUnmounted, reactive, shallowRef, watch } from 'vue'
import { events } from '@/platform/events'
import { savePages, useDraft, usePage } from '@/platform/pages'
import { session, signedIn } from '../session'
import { goOn, keep, open, SAVED, sendResults, stored, waitForSignIn, type Result } from './sending'
import type { Purpose, Saved, Told } from './ways'

export { hasResults, RESULTS, sendResults } from './sending'

/** Sends what the calling page was handed, and tells how it stands. */
export function useResult(purpose: Purpose) {
  const { handed } = usePage()
  const kept = useDraft({ time: Date.now(), saved: undefined as Saved | undefined })
  const { time } = kept
  const result = shallowRef<Result>()

  function send() {
    // After a reload it is there already.
    const known = result.value ?? stored().find(result => result.time === time)
    const mine = reactive<Result>(known ?? { time, owner: session.vuex_user.id, purpose, told: { ...handed } })
    open.set(time, mine)
    result.value = mine
    keep(mine)
    if (signedIn()) void sendResults()
    else waitForSignIn(mine)
  }
  // An address may say anything: only what the training handed over is sent.
  if (handed.num && !kept.saved) send()

  watch(
    () => result.value?.saved,
    saved => {
      kept.saved = saved
      savePages()
    },
  )
  onUnmounted(() => {
    open.delete(time)
    if (!result.value?.asks) return
    goOn(result.value)
    void sendResults()
  })
  return reactive({
    time,
    /** The days that the servers count, whether they took the result or not. */
    clockIn: computed(() => (kept.saved ?? result.value?.refused)?.userClockIn),
    failure: computed(() => result.value?.failure),
    isUnsure: computed(() => result.value?.asks === 'unsure'),
    sendAgain() {
      // It may have arrived while somebody thought about it.
      if (!result.value || result.value.saved) return
      Object.assign(result.value, { asks: undefined, rests: undefined })
      send()
    },
  })
}
export type SentResult = ReturnType<typeof useResult>

/** For what its page could not save: it arrives without the page. `mark` is of before it was first sent. */
export function sendLater(purpose: Purpose, told: Told, mark?: string) {
  keep({ time: Date.now(), owner: session.vuex_user.id, purpose, told, mark })
  void sendResults()
}

/** Runs whenever a result has reached the servers: boards and progress are others then. */
export const onResultSaved = (renew: () => unknown) => onUnmounted(events.on(SAVED, renew))
