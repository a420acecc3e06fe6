import { v1 } from '@/core/api/v1'

const NOTHING = { type: '', time: '', rarget: '', state: '', step: '', walk_type: '' }

/** What was left unfinished. */
export interface Unfinished {
  /** In seconds. */
  time: number
  step: number
}
interface Done extends Unfinished {
  match_id: string
}

/** How the phone's steps count: as a walk, or for an event that is run. */
export interface StepKind {
  /** Where the component that counts reports to, every three minutes. */
  path(matchId: string): string
  unfinished(): Promise<object>
  /** Answers the record's id, and when the servers took it (in Unix seconds). */
  save(done: Done): Promise<{ id: number; time: number }>
  isMatch?: boolean
}

const answer = ({ data, time }: { data: number; time?: number }) => ({ id: data, time: time ?? Date.now() / 1000 })

const walk: StepKind = {
  path: () => 'v2/Outdoor/saveCoordinate?type=msg&walk_type=1&rarget=0&state=1',
  unfinished: () => v1.saveCoordinateStepV2(NOTHING),
  save: async ({ time, step }) =>
    answer(await v1.saveHistoryStepV2.reply<number, { time?: number }>({ time, step, walk_type: 1 })),
}
const match: StepKind = {
  path: matchId =>
    `v1/Outdoor/saveCoordinateStep?type=msg&walk_type=2&rarget=0&state=1&match_id=${encodeURIComponent(matchId)}`,
  unfinished: () => v1.saveCoordinateStep({ ...NOTHING, match_id: '' }),
  save: async ({ time, step, match_id }) =>
    answer(await v1.saveHistoryStep.reply<number, { time?: number }>({ time, step, walk_type: 2, match_id })),
  isMatch: true,
}

/** Each row is a page. */
export const STEPS: Record<string, StepKind & { ring: number }> = {
  walkAndroid: { ...walk, ring: 3000 },
  walkiOS: { ...walk, ring: 3500 },
  runStartAndroid: { ...match, ring: 3000 },
  runStartIos: { ...match, ring: 3500 },
}
