import { shallowReactive, toRaw } from 'vue'
import { isRunStored, lockRun, newRun, storedRuns, storeRun, type StoredRun } from '@/core/runs/stored'
import { endAbandonedRuns, endRun } from '@/core/runs/unfinished'
import { session } from '@/core/session/session'
import { onReady, onUnload, useDraft, usePage } from '@/platform/pages'
import { isCountingDown, type CountdownState } from '@/ui/runs/start-countdown'
import { createRecorder } from './recorder'

/** What the page of a run must still know after a reload. */
interface PageState extends CountdownState {
  /** Id of the run. */
  id: number
  paused: boolean
  locked: boolean
  /**
   * The run as it was when the user ended it, as its time must not grow during the upload. Undefined again if the
   * servers refuse the run, or if the user continues it.
   */
  ended?: StoredRun
}

/**
 * The run that the calling page records: the one from before a reload, one that the user has chosen to continue, or a
 * new one. The phone stores it until it is uploaded.
 */
export function useStoredRun(matchId: string, isRoute: boolean) {
  const { handed } = usePage()
  const state = useDraft<PageState>({ id: 0, countdown: 3, paused: false, locked: false }, 'run')

  const runs = storedRuns()
  const found = runs.find(({ id }) => id === (state.id || Number(handed.takenUp)))
  // If a run was ended and is no longer stored, it was uploaded while this page was reloaded. Take it from the page's
  // draft, so that its result can be shown.
  const earlier = found ?? toRaw(state.ended)
  state.ended = earlier?.ended === undefined ? undefined : { ...earlier }
  const run = shallowReactive({ ...(earlier ?? newRun(matchId, isRoute)) })
  const isReload = state.id === run.id && !isCountingDown(state)
  state.id = run.id
  const recorder = createRecorder(run)

  /** Lock on the run against other tabs. Waits up to 5 s, as the old page may release it late after a reload. */
  const lock = lockRun(run, 5000)
  const release = async () => (await lock)?.()
  onUnload(() => void release())
  if (found) onReady(() => void endAbandonedRuns(runs.filter(other => other !== found)))

  return {
    run,
    state,
    recorder,
    /** Whether the run had begun before this page was opened or reloaded. */
    isContinued: !!found,
    /** Whether the page was reloaded after the countdown. */
    isReload,
    /** False if another tab records this run, or has sent it before this page got the lock. */
    isOurs: lock.then(release => !!release && (!earlier || isRunStored(run.id))),
    /** Stores the run as it is now. One that was ended stays as it was then. */
    store() {
      run.owner ??= session.vuex_user.id
      if (recorder.fixes.length && !state.ended) storeRun({ ...toRaw(run) })
    },
    /**
     * Ends the run, unless it was ended before. Returns it as it was at its end. `hasFinished`: the runner has finished
     * the event. Unless it was with this run, this one wins no medal.
     */
    end: (hasFinished: boolean) => (state.ended ??= endRun({ ...toRaw(run), isExtra: hasFinished && !run.saved })),
    /** Takes back the end of the run, so that it can continue. */
    takeBack() {
      if (!state.ended) return
      // Forget this upload, even if the servers may have stored the run: the continued, longer run replaces it.
      delete run.unanswered
      delete run.ended
      state.ended = undefined
      storeRun({ ...toRaw(run) })
    },
    /** Lets others send the run. */
    release,
  }
}
