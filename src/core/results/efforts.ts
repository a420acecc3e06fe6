import { v1 } from '../api/v1'
import { listOf, orBlank } from '../records'
import type { Figures, ResultTexts } from './way'

const ROW = { id: 0, title: '', sports_name: '', sports_timenum: 0, sports_heats: 0 }
type Row = typeof ROW
const isAbout = (one: unknown, other: unknown) => Math.abs(Number(one) - Number(other)) <= 1

/**
 * What the user's efforts of a kind (1 before the camera, 2 runs, 3 walks, 4 rides) come to, and which of the latest are
 * like this one: by its name or, where it has none, by its figures. Sums in whole minutes don't tell a short one.
 */
export async function effortsLike(plate_type: number, { name, kcal, seconds }: ResultTexts): Promise<Figures> {
  const isLike = ({ title, sports_name, sports_timenum, sports_heats }: Row) =>
    name === undefined
      ? isAbout(sports_heats, kcal) && isAbout(sports_timenum, Number(seconds) / 60)
      : `${title} ${sports_name}`.includes(name)
  const [[{ heats } = { heats: 0 }], { data: days }] = await Promise.all([
    listOf(v1.mySportData<{ heats: number }[]>({ datetype: 0, plate_type }), { heats: 0 }),
    orBlank(v1.historyData({ datetype: 0, limit: 2, page: 1 }), { data: [{ record: [ROW] }] }),
  ])
  const alike = days.flatMap(({ record }) => record).filter(isLike)
  return { heats, alike: alike.length, ids: alike.map(({ id }) => id).filter(Boolean) }
}

/** Others may have arrived meanwhile, from another phone, too: they have burnt something else. */
export const hasArrived = (before: Figures, now: Figures | null, { kcal }: ResultTexts) =>
  isAbout(Number(now?.heats) - Number(before.heats), kcal) || (now?.alike ?? 0) > (before.alike ?? 0)
