import { HttpFailure } from '@/platform/http'
import { createOutbox } from '@/platform/outbox'
import type { StepSample } from '@/platform/step-uploader'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { v1 } from '../api/v1'
import { dataEvenIfRefused, Refusal } from '../api/failures'

/**
 * An outdoor workout. Its distance, pace and calories come from the servers, which compute them from the positions that
 * the phone sends.
 */
export interface MeasuredRun {
  /** When the page of the workout was opened, in ms. Serves as the workout's id. */
  began: number
  /**
   * What the workout had reached when another one came in between. The servers then measure from 0 again, so these
   * numbers are added to theirs.
   */
  earlier: { kilometres: number; calories: number }
  /** In kilometres, with two decimals. */
  distanceNum: string
  pace: string
  calories: number | string
  /** The goal as it is sent to the servers. `targetKey`: 0 no goal, 1 kilometres, 2 seconds. */
  goal: { targetKey: 0 | 1 | 2; targetTime: number | '' }
  /** Sent with the next position: 'bind' makes the servers begin a new workout, 'msg' adds to the present one. */
  uploadType: 'bind' | 'msg'
  /** Positions that have not reached the server. */
  waiting: Position[]
}
type Position = StepSample & { type?: 'bind' | 'msg' }

/** The server's answer to a position. */
export interface RunStats {
  distance: number | string
  speed: number | string
  kilocalorie: number | string
}

const MEASURED_KEY = 'measuredWorkout'
/** Remembers which workout the servers measure: only the one that was begun last. */
export const setMeasuredWorkout = ({ began }: Pick<MeasuredRun, 'began'>) => writeStorage(MEASURED_KEY, began)
export const isMeasuredNow = (began: number) => readStorage(MEASURED_KEY) === began
/**
 * Notes that the servers no longer measure a workout: they stop when any workout is saved, even if it isn't the
 * measured one.
 */
export const clearMeasuredWorkout = () => removeStorage(MEASURED_KEY)

/**
 * Prepares a workout to be continued. If the servers measured another one meanwhile, they begin anew at 0, so the
 * distance and calories so far become `earlier`.
 */
export function prepareToContinue<Run extends MeasuredRun>(run: Run): Run {
  if (isMeasuredNow(run.began)) return run
  const earlier = { kilometres: Number(run.distanceNum), calories: Number(run.calories) }
  const [first, ...others] = run.waiting
  return first
    ? { ...run, earlier, waiting: [{ ...first, type: 'bind' }, ...others] }
    : { ...run, earlier, uploadType: 'bind' }
}

/**
 * Updates distance, pace and calories of a run from a reply of the servers. Replies may arrive in any order, so the
 * distance never shrinks.
 */
export function updateRunStats(run: MeasuredRun, { distance, speed, kilocalorie }: Partial<RunStats>) {
  const kilometres = run.earlier.kilometres + Number(distance)
  if (kilometres > Number(run.distanceNum)) run.distanceNum = kilometres.toFixed(2)
  run.pace = paceText(speed ?? run.pace)
  if (kilocalorie != null) run.calories = run.earlier.calories + Number(kilocalorie)
}

/**
 * Sends a position. Returns false if the servers refuse it: it is then dropped. Throws all other failures: the position
 * is then sent again later.
 */
export async function sendPosition<Answer extends Partial<RunStats>>(
  { goal }: MeasuredRun,
  { type, lng, lat, time, step }: Position,
  hear: (answer: Answer | null) => void,
) {
  const { targetKey: state, targetTime: rarget } = goal
  try {
    hear(await v1.saveCoordinate<Answer | null>({ type, lng, lat, time, state, rarget, step }))
    return true
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return false
  }
}

/**
 * Sends the positions that couldn't be sent during a run, so that the servers measure all of it. `store` stores the run
 * with the positions that are still left. If the app closes before that, the next try sends all of them again.
 */
export async function sendRemainingPositions<Run extends MeasuredRun>(
  ended: Run,
  checkTurn: () => Promise<void>,
  store: (run: Run) => void,
) {
  if (!ended.waiting.length) return ended
  const run = prepareToContinue(ended)
  clearMeasuredWorkout()
  const isDone = await createOutbox(run.waiting, async position => {
    await checkTurn()
    return sendPosition(run, position, answer => answer && updateRunStats(run, answer))
  }).settle()
  store(run)
  // Notes that the servers are now measuring this workout, unless another one has begun meanwhile.
  if (readStorage(MEASURED_KEY) === undefined) setMeasuredWorkout(run)
  if (isDone) return run
  // Finds out why not all positions were sent: this request fails for the same reason, such as an expired session, and
  // throws the error.
  await dataEvenIfRefused(v1.homeIndex())
  throw new HttpFailure('request:fail 网络连接失败')
}

/** Writes a pace as runners know it: the servers send 6’05 or 6’05’’, the app shows 6'05''. */
export const paceText = (speed: number | string) => {
  const text = String(speed).replaceAll('’', "'")
  return text.replace(/('\d+)'*$/, "$1''")
}
