import { v1 } from '../api/v1'
import { listOrEmpty, blankIfRefused } from '../api/records'
import type { ServerFigures, ResultTexts } from './sender'

const BLANK_EFFORT = { id: 0, title: '', sports_name: '', sports_timenum: 0, sports_heats: 0 }
type Effort = typeof BLANK_EFFORT
const isAbout = (one: unknown, other: unknown) => Math.abs(Number(one) - Number(other)) <= 1

/**
 * Returns the calories of all the user's saved results of one kind (1 in front of the camera, 2 runs, 3 walks, 4
 * rides), and which of the latest ones look like the given result. They have the same name or, if the given result has
 * no name, about the same calories and minutes. The servers' total of minutes isn't compared: it is in whole minutes,
 * and misses a short workout.
 */
export async function fetchSavedFigures(
  plate_type: number,
  { name, kcal, seconds }: ResultTexts,
): Promise<ServerFigures> {
  const isLike = ({ title, sports_name, sports_timenum, sports_heats }: Effort) =>
    name === undefined
      ? isAbout(sports_heats, kcal) && isAbout(sports_timenum, Number(seconds) / 60)
      : `${title} ${sports_name}`.includes(name)
  const [[{ heats } = { heats: 0 }], { data: days }] = await Promise.all([
    listOrEmpty(v1.mySportData<{ heats: number }[]>({ datetype: 0, plate_type }), { heats: 0 }),
    blankIfRefused(v1.historyData({ datetype: 0, limit: 2, page: 1 }), { data: [{ record: [BLANK_EFFORT] }] }),
  ])
  const alike = days.flatMap(({ record }) => record).filter(isLike)
  return { heats, alike: alike.length, ids: alike.map(({ id }) => id).filter(Boolean) }
}

/**
 * Whether a result has reached the servers: they have one more saved result that looks like it, or the user's total of
 * calories has grown by those of this result. Other results may have arrived meanwhile, even from another phone, but
 * with other amounts of calories.
 */
export const hasResultArrived = (before: ServerFigures, now: ServerFigures | null, { kcal }: ResultTexts) =>
  isAbout(Number(now?.heats) - Number(before.heats), kcal) || (now?.alike ?? 0) > (before.alike ?? 0)
