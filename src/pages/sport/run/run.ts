import { isReactive, markRaw, toRaw } from 'vue'
import { takenUp } from '@/core/runs/workout'
import type { Sample } from '@/platform/sport'
import { useDraft, usePage } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import type { Counted } from '@/ui/runs/count-in'
import type { RunClock } from '@/ui/runs/run-clock'
import type { Point } from '@/ui/runs/track'
import { NO_GOAL, type Goal } from './goal'

/** One workout, as the page holds it while it is open. */
export interface Run extends Counted {
  /** When its page was opened, in ms: no other has the same. */
  began: number
  /** What the servers measure no more, because another workout came between. */
  earlier: { kilometres: number; calories: number }
  paused: boolean
  locked: boolean
  goal: Goal
  clock: RunClock
  /** In kilometres, with two decimals. */
  distanceNum: string
  pace: string
  calories: number | string
  altitude: { base: number; readings: number; last: number; climb: number; descent: number }
  track: Point[]
  /** Since the start, where the phone counts by itself. */
  steps: number
  /** Says to the server whether the workout is new. */
  uploadType: 'bind' | 'msg'
  /** Positions that have not reached the server. */
  waiting: (Sample & { type?: 'bind' | 'msg' })[]
  /** It went out to be saved, and may have arrived: from then on it can only be ended. */
  sent: boolean
  /** Sights that have been told. */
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
  sent: false,
  spots: [],
})

const MEASURED = 'measuredWorkout'
/** The servers measure one workout at a time, the latest that was begun. */
export const noteMeasured = ({ began }: Run) => writeStorage(MEASURED, began)

/** After another one, the servers measure it from nothing. */
function resumed(run: Run): Run {
  if (readStorage(MEASURED) === run.began) return run
  const earlier = { kilometres: Number(run.distanceNum), calories: Number(run.calories) }
  const [first, ...others] = run.waiting
  return first
    ? { ...run, earlier, waiting: [{ ...first, type: 'bind' }, ...others] }
    : { ...run, earlier, uploadType: 'bind' }
}

/** The workout of the calling page or of the page under the calling sub-window. */
export function useRun(): Run {
  const page = usePage()
  if (isReactive(page.kept.run)) return page.kept.run as Run
  const kept = takenUp<Run>()
  const run = useDraft({ ...newRun(), ...(kept && resumed(kept)) }, 'run')
  // As new ones are: nobody looks into each of them every second.
  toRaw(run).track.forEach(point => markRaw(point))
  return run
}
