import { computed, onUnmounted, reactive, shallowRef, watch } from 'vue'
import { events } from '@/platform/events'
import { savePages, useDraft, usePage } from '@/platform/pages'
import { lockRun } from '../runs/stored'
import { session, signedIn } from '../session/session'
import {
  retryResult,
  storeResult,
  shownResults,
  SAVED_EVENT,
  sendResults,
  storedResults,
  removeResult,
  postponeUntilSignIn,
  type ResultDraft,
  type Result,
} from './send-results'
import type { ResultTexts } from './sender'
import type { Purpose } from './senders'

export { hasUnsentResults, RESULTS_KEY, sendResults } from './send-results'

/**
 * Lets the calling page send its result only once, and follow whether it is saved. After a reload, the page finds the
 * result again by its time, `start`.
 */
export function useResultSending(start = Date.now(), name?: string) {
  const kept = useDraft<ResultDraft>({ time: start, isSent: false }, name)
  const { time } = kept
  const result = shallowRef<Result>()
  const follow = (followed: Result) => {
    const mine = reactive(followed)
    shownResults.set(time, mine)
    return (result.value = mine)
  }
  const known = storedResults().find(result => result.time === time)
  if (known) follow(known)

  async function send(purpose: Purpose, told: ResultTexts, owner = session.vuex_user.id): Promise<Result> {
    // The result was sent, and is no longer stored: it arrived while the app was reloaded.
    if (!result.value && kept.isSent) return { time, purpose, told, saved: kept.saved ?? {} }
    const mine = result.value ?? follow({ time, owner, purpose, told })
    if (mine.saved) return mine
    storeResult(mine)
    kept.isSent = true
    savePages()
    if (signedIn()) await Promise.race([sendResults(), until(() => !!(mine.saved ?? mine.failure))])
    else postponeUntilSignIn(mine)
    return mine
  }

  onUnmounted(() => {
    shownResults.delete(time)
    if (!result.value?.asks) return
    retryResult(result.value)
    void sendResults()
  })
  return {
    kept,
    result,
    send,
    /** Takes back a refused result, so that the user can go on with the workout. */
    takeBack() {
      // Must come first: an open result that disappears from the storage counts as saved.
      shownResults.delete(time)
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

/** Sends the result that the calling page was opened with, and returns how the sending goes. */
export function useResult(purpose: Purpose) {
  const { handed } = usePage()
  const { kept, result, send } = useResultSending()
  // Locks the result while its page is open: the page may ask the user what to do, so no other window must retry it.
  const held = lockRun({ id: kept.time }, 5000)
  onUnmounted(() => void held.then(release => release?.()))
  // Only results that the training page handed over are sent: anyone can write numbers into the page's URL.
  if (handed.num && !kept.saved) void send(purpose, { ...handed })

  return reactive({
    time: kept.time,
    /** On how many days the user has taken part. The servers send this number even if they refuse the result. */
    clockIn: computed(() => (kept.saved ?? result.value?.refused)?.userClockIn),
    failure: computed(() => result.value?.failure),
    isUnsure: computed(() => result.value?.asks === 'unsure'),
    sendAgain() {
      // The result may have been saved before the user tapped the button.
      if (!result.value || result.value.saved) return
      Object.assign(result.value, { asks: undefined, rests: undefined })
      void send(purpose, result.value.told)
    },
  })
}
export type SentResult = ReturnType<typeof useResult>

export const isResultWaiting = (time: number) => storedResults().some(result => result.time === time)

/**
 * Stores a result and sends it in the background, without a page that shows whether it was saved. An example is the
 * result of a workout that the user doesn't continue.
 */
export function sendInBackground(purpose: Purpose, told: ResultTexts, known?: Pick<Result, 'time' | 'mark'>) {
  storeResult({ time: Date.now(), owner: session.vuex_user.id, purpose, told, ...known })
  void sendResults()
}

/** Calls `renew` whenever a result has reached the servers, as rankings and progress have then changed. */
export const onResultSaved = (renew: () => unknown) => onUnmounted(events.on(SAVED_EVENT, renew))
