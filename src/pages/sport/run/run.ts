import { isReactive, markRaw, toRaw } from 'vue'
import { prepareToContinue, type MeasuredRun } from '@/core/runs/measuring'
import { continuedWorkout } from '@/core/results/workout'
import { useDraft, usePage } from '@/platform/pages'
import type { CountdownState } from '@/ui/runs/start-countdown'
import type { RunClock } from '@/ui/runs/run-clock'
import type { Point } from '@/ui/maps/geometry'
import { NO_GOAL, type WorkoutGoal } from './goal'

/** A workout, as its page stores it while it is open. */
export interface Run extends CountdownState, MeasuredRun {
  paused: boolean
  locked: boolean
  goal: WorkoutGoal
  clock: RunClock
  altitude: { base: number; readings: number; last: number; climb: number; descent: number }
  track: Point[]
  /** Steps since the start, if the phone's own sampler records the workout. */
  steps: number
  /** Names of the sights that have been announced. */
  spots: string[]
}

export const newRun = (): Run => ({
  began: Date.now(),
  earlier: { kilometres: 0, calories: 0 },
  countdown: 3,
  paused: false,
  locked: false,
  goal: NO_GOAL,
  clock: { passed: 0 },
  distanceNum: '0.00',
  pace: "0'00''",
  calories: 0,
  altitude: { base: 0, readings: 0, last: 0, climb: 0, descent: 0 },
  track: [],
  steps: 0,
  uploadType: 'bind',
  waiting: [],
  spots: [],
})

/** The workout of the calling page or of the page under the calling sub-window. */
export function useRun(): Run {
  const page = usePage()
  if (isReactive(page.kept.run)) return page.kept.run as Run
  const kept = continuedWorkout<Run>()
  const run = useDraft({ ...newRun(), ...(kept && prepareToContinue(kept)) }, 'run')
  // Mark the stored points as raw, like new ones: otherwise Vue would check each of them for changes every second.
  toRaw(run).track.forEach(point => markRaw(point))
  return run
}
