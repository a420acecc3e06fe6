import { computed, watch } from 'vue'
import { passStandardMet } from './check-points'
import type { RunKind } from './kinds'
import type { useRunnerEntry } from './runner-entry'
import type { useStoredRun } from './stored-run'

/**
 * Along a route, this share of the distance is enough to finish, as positions aren't more exact. Without a route, the
 * whole distance is needed: the app warns runners who end too early, and they can run the rest anywhere.
 */
const FINISH_SHARE = 0.995

/** How far the runner has come in the event: with this run and, if the event adds runs up, with earlier ones. */
export function useProgress(
  { isRoute }: RunKind,
  { run, recorder, isContinued }: ReturnType<typeof useStoredRun>,
  { data: entry, alldistance, credited, isCumulative, route, standard }: ReturnType<typeof useRunnerEntry>,
) {
  const kilometres = computed(() => run.distance + (run.credited ?? 0))

  // Changes `run`, but doesn't store it, as another tab may be recording this run. If this tab records it, the clock
  // stores it within a second.
  watch(
    entry,
    () => {
      if (isRoute) return recorder.follow(route.value)
      if (!isCumulative.value) return
      // Keep the stored value if this run was continued or has been uploaded before: the servers' value may then include
      // part of this run.
      if (run.credited === undefined || !(isContinued || run.saved)) run.credited = credited.value
    },
    { immediate: true },
  )

  return {
    /** Share of the event's distance that is done, from 0 to 1. */
    part: computed(() => (alldistance.value ? Math.min(kilometres.value / alldistance.value, 1) : 0)),
    /** Whether the runner finishes the event if they end the run now. False as long as nobody knows what is needed. */
    isComplete() {
      if (!entry.value) return false
      if (!isRoute) return kilometres.value >= alldistance.value
      const isStandardMet = passStandardMet(run.ncount, recorder.route.length, standard.value)
      return isStandardMet && kilometres.value >= alldistance.value * FINISH_SHARE
    },
  }
}
