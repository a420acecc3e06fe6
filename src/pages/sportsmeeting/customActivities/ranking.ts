import { v1 } from '@/core/api/v1'
import { parseList, parseRecord } from '@/core/api/records'
import { session, signedIn } from '@/core/session/session'
import type { RankingPage, Ranked } from '@/ui/people/ranking'
import { isOverall } from '../meeting'
import { kindOf, type ChallengeProject } from './challenge'

interface Row {
  avatar: string
  name: string
  clock_in_num: number | null
  num: number
  /** Points in the ranking. They may be missing in the user's own row. */
  integral?: number
  ranking?: number | string
}
type Ranking = Pick<ChallengeProject, 'id' | 'title' | 'type'>

const lineOf = ({ avatar, name, clock_in_num, num, integral, ranking }: Row, { title, type }: Ranking): Ranked => ({
  avatar,
  name,
  note: `已打卡${clock_in_num ?? 0}天`,
  value: Number((isOverall({ title }) ? integral : undefined) ?? num),
  unit: kindOf(type).unit,
  ...(ranking !== undefined && { place: ranking }),
})

/** The user's own row in a ranking, if the user has no result. */
const unrankedUser = (): Row => ({
  avatar: session.vuex_user.avatar ?? '',
  name: session.vuex_user.nickname ?? '',
  clock_in_num: 0,
  num: 0,
  ranking: '--',
})

async function fetchRanking(act_id: string, ranking: Ranking, more: object) {
  const answer = await v1.schoolRanking({
    act_id,
    limit: 10,
    page: 1,
    project_id: ranking.id,
    type: ranking.type,
    if_layer: 2,
    school: '',
    grade: '',
    classes: '',
    ...more,
  })
  const { data, userInfo } = parseRecord(answer, { data: [] as Row[], userInfo: [] as Row[] })
  const [own = signedIn() ? unrankedUser() : undefined] = parseList(userInfo)
  return { rows: parseList(data), own: own && lineOf(own, ranking) }
}

export async function fetchTopTen(id: string, ranking: Ranking): Promise<RankingPage> {
  const { rows, own } = await fetchRanking(id, ranking, { page: 0 })
  return { data: rows.map(row => lineOf({ ...row, ranking: undefined }, ranking)), last_page: 1, own }
}

export const fetchOwnLine = async (id: string, ranking: Ranking) => (await fetchRanking(id, ranking, { limit: 1 })).own

/** The pupils of one class. */
export async function fetchClassRanking(id: string, ranking: Ranking, [school, grade, classes]: readonly string[]) {
  const { rows } = await fetchRanking(id, ranking, { limit: 70, if_layer: 1, school, grade, classes })
  return rows.map(row => lineOf(row, ranking))
}
