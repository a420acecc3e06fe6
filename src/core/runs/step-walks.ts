import { v1 } from '../api/v1'
import { dataEvenIfRefused, Refusal } from '../api/failures'
import { parseRecord } from '../api/records'

/** An unfinished walk that the servers have stored. */
export interface UnfinishedWalk {
  /** In seconds. */
  time: number
  step: number
}
interface Walked extends UnfinishedWalk {
  match_id: string
}

/**
 * How steps are reported and saved: for a walk, or for an event. The servers store one unfinished walk of each kind.
 */
export interface StepReporting {
  /** The path to which steps are reported during a walk, every three minutes. */
  path(matchId: string): string
  /** Replaces the unfinished walk that the servers have stored. Without an argument, only loads the stored walk. */
  report(walked?: Walked): Promise<object>
  /** Saves a walk. Returns the id of its record, and when the servers saved it (in Unix seconds). */
  save(walked: Walked): Promise<{ id: number; time: number }>
  isMatch?: boolean
}

const NO_FIGURES = { type: '', time: '', rarget: '', state: '', step: '', walk_type: '' }
const reportFields = ({ time, step }: UnfinishedWalk, walk_type: number) => ({
  type: 'bind',
  time,
  rarget: 0,
  state: 1,
  step,
  walk_type,
})
const savedRecord = ({ data, time }: { data: number; time?: number }) => ({ id: data, time: time ?? Date.now() / 1000 })

export const walkReporting: StepReporting = {
  path: () => 'v2/Outdoor/saveCoordinate?type=msg&walk_type=1&rarget=0&state=1',
  report: walked => v1.saveCoordinateStepV2(walked ? reportFields(walked, 1) : NO_FIGURES),
  save: async ({ time, step }) =>
    savedRecord(await v1.saveHistoryStepV2.reply<number, { time?: number }>({ time, step, walk_type: 1 })),
}
export const matchReporting: StepReporting = {
  path: matchId =>
    `v1/Outdoor/saveCoordinateStep?type=msg&walk_type=2&rarget=0&state=1&match_id=${encodeURIComponent(matchId)}`,
  report: walked =>
    v1.saveCoordinateStep(
      walked ? { ...reportFields(walked, 2), match_id: walked.match_id } : { ...NO_FIGURES, match_id: '' },
    ),
  save: async ({ time, step, match_id }) =>
    savedRecord(await v1.saveHistoryStep.reply<number, { time?: number }>({ time, step, walk_type: 2, match_id })),
  isMatch: true,
}

/**
 * Returns the unfinished walk that the servers have stored; undefined if there is none, or if it belongs to another
 * event.
 */
export async function fetchUnfinishedWalk(
  { report, isMatch }: StepReporting,
  matchId: string,
): Promise<UnfinishedWalk | undefined> {
  try {
    const left = parseRecord(await report(), { time: 0, step: 0, match_id: '' })
    const [time, step] = [Number(left.time), Number(left.step)]
    const isOther = isMatch && String(left.match_id) !== matchId
    return time > 0 && step > 0 && !isOther ? { time, step } : undefined
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return undefined
  }
}

/**
 * Ends and saves the unfinished walk that is on the servers. Otherwise, the steps of the next walk would replace it.
 */
export const endUnfinishedWalk = ({ save }: StepReporting, left: UnfinishedWalk, match_id: string) =>
  dataEvenIfRefused(save({ ...left, match_id }))
