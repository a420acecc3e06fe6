import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { timeToTimestamp } from '@/core/dates'
import { session } from '@/core/session'
import { isThere, take } from '@/core/records'
import { firstAsZero, withRows } from '@/ui/lists/paged-list'

/** Somebody looks for an opponent, alone or for a community. */
export interface Challenge {
  id: number
  a_theme: string
  /** The place, or the community. */
  title: string
  startime: string
  endtime: string
  status: number | string
  bgicon: string
  launch_userid: number
  launch_nickname: string
  launch_head: string
  /** `null` while nobody has answered. */
  opponent_userid: number | null
  opponent_nickname?: string
  opponent_head?: string
}

/** `open` until somebody takes it up, or its time is over. */
export const CHALLENGE = { open: 0, taken: 1, failed: 2 }

/** How it stands at a moment (ms): once its time is over, nobody takes it up any more. */
export const stateAt = ({ status, endtime }: Pick<Challenge, 'status' | 'endtime'>, now: number) =>
  Number(status) === CHALLENGE.open && now > timeToTimestamp(endtime) ? CHALLENGE.failed : Number(status)

/** Who has answered it; until somebody does, everybody is invited. */
export function opponentOf(
  { opponent_nickname, ...challenge }: Pick<Challenge, 'status' | 'endtime' | 'opponent_nickname'>,
  now: number,
) {
  const state = stateAt(challenge, now)
  if (opponent_nickname || state === CHALLENGE.taken) return opponent_nickname
  return state === CHALLENGE.open ? '申请出战' : '无人应战'
}

export const kinds = [
  { title: '个人约战', list: v1.personalList, detail: v1.personalDetail },
  { title: '社群约战', list: v1.groupList, detail: v1.findGroupDetail },
] as const

export const fetchChallenges = async (kind: number, status: number, ismy: 0 | 1, page = 1) =>
  withRows(await kinds[kind].list<Paged<Challenge>>({ page: firstAsZero(page), status, ismy }), challenge => challenge)

const blank = {
  ...{ id: 0, a_theme: '', title: '', startime: '', endtime: '', status: 0, bgicon: '', tel: '', remark: '' },
  ...{ launch_userid: 0, launch_nickname: '', launch_head: '', opponent_userid: 0 },
  ...{ opponent_nickname: '', opponent_head: '', opponent_address: '', opponent_tel: '', opponent_remark: '' },
}

/** Both kinds are asked where nobody has said which it is, and the servers refuse an id that one of them lacks. */
export async function fetchChallenge(id?: string, kind?: string) {
  const asked = kind === undefined ? kinds : [kinds[Number(kind)]]
  const answers = await Promise.allSettled(asked.map(({ detail }) => detail({ id })))
  const record = answers.map(answer => answer.status === 'fulfilled' && answer.value).find(isThere)
  if (record) return amongThem(take(record, blank))
  for (const answer of answers) if (answer.status === 'rejected') throw answer.reason
  return undefined
}
export type ChallengeRecord = typeof blank

/** Once somebody has answered, the numbers are between the two, whomever the servers tell them. */
function amongThem(challenge: ChallengeRecord): ChallengeRecord {
  const { status, launch_userid, opponent_userid } = challenge
  const isOurs = [launch_userid, opponent_userid].map(Number).includes(session.vuex_user.id ?? 0)
  return Number(status) !== CHALLENGE.taken || isOurs ? challenge : { ...challenge, tel: '', opponent_tel: '' }
}
