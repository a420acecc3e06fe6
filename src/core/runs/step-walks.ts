import { v1 } from '../api/v1'
import { evenRefused, Refusal } from '../failures'
import { take } from '../records'

/** What was left unfinished. */
export interface Unfinished {
  /** In seconds. */
  time: number
  step: number
}
interface Walked extends Unfinished {
  match_id: string
}

/** How the phone's steps count: as a walk, or for an event that is run. The servers keep one of each that is unfinished. */
export interface StepKind {
  /** Where the component that counts reports to, every three minutes. */
  path(matchId: string): string
  /** Takes the place of what the servers keep; without any figures it only asks for that. */
  report(walked?: Walked): Promise<object>
  /** Answers the record's id, and when the servers took it (in Unix seconds). */
  save(walked: Walked): Promise<{ id: number; time: number }>
  isMatch?: boolean
}

const NOTHING = { type: '', time: '', rarget: '', state: '', step: '', walk_type: '' }
const begun = ({ time, step }: Unfinished, walk_type: number) => ({
  type: 'bind',
  time,
  rarget: 0,
  state: 1,
  step,
  walk_type,
})
const answer = ({ data, time }: { data: number; time?: number }) => ({ id: data, time: time ?? Date.now() / 1000 })

export const stepWalk: StepKind = {
  path: () => 'v2/Outdoor/saveCoordinate?type=msg&walk_type=1&rarget=0&state=1',
  report: walked => v1.saveCoordinateStepV2(walked ? begun(walked, 1) : NOTHING),
  save: async ({ time, step }) =>
    answer(await v1.saveHistoryStepV2.reply<number, { time?: number }>({ time, step, walk_type: 1 })),
}
export const stepMatch: StepKind = {
  path: matchId =>
    `v1/Outdoor/saveCoordinateStep?type=msg&walk_type=2&rarget=0&state=1&match_id=${encodeURIComponent(matchId)}`,
  report: walked =>
    v1.saveCoordinateStep(walked ? { ...begun(walked, 2), match_id: walked.match_id } : { ...NOTHING, match_id: '' }),
  save: async ({ time, step, match_id }) =>
    answer(await v1.saveHistoryStep.reply<number, { time?: number }>({ time, step, walk_type: 2, match_id })),
  isMatch: true,
}

/** The unfinished walk that the servers keep, if there is any; for an event, only one of the same event. */
export async function askUnfinished({ report, isMatch }: StepKind, matchId: string): Promise<Unfinished | undefined> {
  try {
    const left = take(await report(), { time: 0, step: 0, match_id: '' })
    const [time, step] = [Number(left.time), Number(left.step)]
    const isOther = isMatch && String(left.match_id) !== matchId
    return time > 0 && step > 0 && !isOther ? { time, step } : undefined
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return undefined
  }
}

/** Saves it as it was. Otherwise the next report would take its place. */
export const saveUnfinished = ({ save }: StepKind, left: Unfinished, match_id: string) =>
  evenRefused(save({ ...left, match_id }))
