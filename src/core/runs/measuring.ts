import { HttpFailure } from '@/platform/http'
import { createOutbox } from '@/platform/outbox'
import type { Sample } from '@/platform/sport'
import { readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { v1 } from '../api/v1'
import { evenRefused, Refusal } from '../failures'

/** A workout outside: the servers alone measure it, by the positions that they are told. */
export interface MeasuredRun {
  /** When its page was opened, in ms: no other has the same. */
  began: number
  /** What the servers measure no more, because another workout came between. */
  earlier: { kilometres: number; calories: number }
  /** In kilometres, with two decimals. */
  distanceNum: string
  pace: string
  calories: number | string
  /** What the servers are told of the goal: 0 none, 1 kilometres, 2 seconds. */
  goal: { targetKey: 0 | 1 | 2; targetTime: number | '' }
  /** Says to the server whether the workout is new. */
  uploadType: 'bind' | 'msg'
  /** Positions that have not reached the server. */
  waiting: Position[]
}
type Position = Sample & { type?: 'bind' | 'msg' }

/** The server's answer to a position. */
export interface Measured {
  distance: number | string
  speed: number | string
  kilocalorie: number | string
}

const MEASURED = 'measuredWorkout'
/** The servers measure one workout at a time, the latest that was begun. */
export const noteMeasured = ({ began }: Pick<MeasuredRun, 'began'>) => writeStorage(MEASURED, began)
export const isMeasuredNow = (began: number) => readStorage(MEASURED) === began
/** The servers stop measuring when any workout is saved, also where that is another one. */
export const endMeasuring = () => removeStorage(MEASURED)

/** A workout as it goes on: after another one, the servers measure it from nothing. */
export function resumed<Run extends MeasuredRun>(run: Run): Run {
  if (isMeasuredNow(run.began)) return run
  const earlier = { kilometres: Number(run.distanceNum), calories: Number(run.calories) }
  const [first, ...others] = run.waiting
  return first
    ? { ...run, earlier, waiting: [{ ...first, type: 'bind' }, ...others] }
    : { ...run, earlier, uploadType: 'bind' }
}

/** Answers may come in any order, so no distance shrinks. */
export function measure(run: MeasuredRun, { distance, speed, kilocalorie }: Partial<Measured>) {
  const kilometres = run.earlier.kilometres + Number(distance)
  if (kilometres > Number(run.distanceNum)) run.distanceNum = kilometres.toFixed(2)
  run.pace = paceText(speed ?? run.pace)
  if (kilocalorie != null) run.calories = run.earlier.calories + Number(kilocalorie)
}

/** Tells the servers a position, and answers whether they want it: one that they don't is dropped, all else waits. */
export async function tellPosition<Answer extends Partial<Measured>>(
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
 * Has what no network took on the way measured after all. `keep` stores how far that got; should the app end before, the
 * next time begins anew with all of it.
 */
export async function measureRest<Run extends MeasuredRun>(
  ended: Run,
  checkTurn: () => Promise<void>,
  keep: (run: Run) => void,
) {
  if (!ended.waiting.length) return ended
  const run = resumed(ended)
  endMeasuring()
  const isDone = await createOutbox(run.waiting, async position => {
    await checkTurn()
    return tellPosition(run, position, answer => answer && measure(run, answer))
  }).settle()
  keep(run)
  // Somebody may have begun another one meanwhile.
  if (readStorage(MEASURED) === undefined) noteMeasured(run)
  if (isDone) return run
  // Any other request says why, also where the session has lapsed.
  await evenRefused(v1.homeIndex())
  throw new HttpFailure('request:fail 网络连接失败')
}

/** The servers write 6’05 or 6’05’’, runners read 6'05''. */
export const paceText = (speed: number | string) => {
  const text = String(speed).replaceAll('’', "'")
  return text.replace(/('\d+)'*$/, "$1''")
}
