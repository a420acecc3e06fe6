import { computed, onUnmounted, reactive, shallowRef, watch } from 'vue'
import { events } from '@/platform/events'
import { savePages, useDraft, usePage } from '@/platform/pages'
import { holdRun } from '../runs/stored'
import { session, signedIn } from '../session'
import {
  retryResult,
  storeResult,
  openResults,
  SAVED_EVENT,
  sendResults,
  storedResults,
  removeResult,
  waitForSignIn,
  type KeptResult,
  type Result,
} from './sending'
import type { ResultTexts } from './way'
import type { Purpose } from './ways'

export { hasResults, RESULTS_KEY, sendResults } from './sending'

/** Sends what the calling page ends in, once, and follows it. After a reload it is known by its time. */
export function useSending(start = Date.now(), name?: string) {
  const kept = useDraft<KeptResult>({ time: start, isSent: false }, name)
  const { time } = kept
  const result = shallowRef<Result>()
  const follow = (followed: Result) => {
    const mine = reactive(followed)
    openResults.set(time, mine)
    return (result.value = mine)
  }
  const known = storedResults().find(result => result.time === time)
  if (known) follow(known)

  async function send(purpose: Purpose, told: ResultTexts, owner = session.vuex_user.id): Promise<Result> {
    // While the app was loaded anew it has arrived.
    if (!result.value && kept.isSent) return { time, purpose, told, saved: kept.saved ?? {} }
    const mine = result.value ?? follow({ time, owner, purpose, told })
    if (mine.saved) return mine
    storeResult(mine)
    kept.isSent = true
    savePages()
    if (signedIn()) await Promise.race([sendResults(), until(() => !!(mine.saved ?? mine.failure))])
    else waitForSignIn(mine)
    return mine
  }

  onUnmounted(() => {
    openResults.delete(time)
    if (!result.value?.asks) return
    retryResult(result.value)
    void sendResults()
  })
  return {
    kept,
    result,
    send,
    /** Takes back a refused result, so that its page can go on. */
    takeBack() {
      // First of all: an open result that goes from the storage counts as arrived.
      openResults.delete(time)
      if (result.value) removeResult(result.value)
      result.value = undefined
      kept.isSent = false
    },
  }
}

const until = (isSo: () => boolean) =>
  new Promise<void>(resolve => {
    const stop = watch(isSo, so => so && (stop(), resolve()))
  })

/** Sends what the calling page was handed, and tells how it stands. */
export function useResult(purpose: Purpose) {
  const { handed } = usePage()
  const { kept, result, send } = useSending()
  // As long as its page asks how it goes on, no other window decides that.
  const held = holdRun({ id: kept.time }, 5000)
  onUnmounted(() => void held.then(release => release?.()))
  // An address may say anything: only what the training handed over is sent.
  if (handed.num && !kept.saved) void send(purpose, { ...handed })

  return reactive({
    time: kept.time,
    /** The days that the servers count, whether they took the result or not. */
    clockIn: computed(() => (kept.saved ?? result.value?.refused)?.userClockIn),
    failure: computed(() => result.value?.failure),
    isUnsure: computed(() => result.value?.asks === 'unsure'),
    sendAgain() {
      // It may have arrived while somebody thought about it.
      if (!result.value || result.value.saved) return
      Object.assign(result.value, { asks: undefined, rests: undefined })
      void send(purpose, result.value.told)
    },
  })
}
export type SentResult = ReturnType<typeof useResult>

export const isWaiting = (time: number) => storedResults().some(result => result.time === time)

/** For what has no page: a workout, for example, that somebody doesn't go on with. */
export function sendLater(purpose: Purpose, told: ResultTexts, known?: Pick<Result, 'time' | 'mark'>) {
  storeResult({ time: Date.now(), owner: session.vuex_user.id, purpose, told, ...known })
  void sendResults()
}

/** Runs whenever a result has reached the servers: boards and progress are others then. */
export const onResultSaved = (renew: () => unknown) => onUnmounted(events.on(SAVED_EVENT, renew))
