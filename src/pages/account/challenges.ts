import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { timeToTimestamp } from '@/core/values/dates'
import { session } from '@/core/session/session'
import { isThere, parseRecord } from '@/core/api/records'
import { firstAsZero, withRows } from '@/ui/lists/paged-list'

/** A challenge: a user looks for an opponent, for themselves or for a community. */
export interface Challenge {
  id: number
  a_theme: string
  /** Name of the venue or of the community. */
  title: string
  startime: string
  endtime: string
  status: number | string
  bgicon: string
  launch_userid: number
  launch_nickname: string
  launch_head: string
  /** `null` until another user accepts the challenge. */
  opponent_userid: number | null
  opponent_nickname?: string
  opponent_head?: string
}

/** A challenge is `open` until another user accepts it, or until its time is over. */
export const CHALLENGE_STATUS = { open: 0, taken: 1, failed: 2 }

/** State of a challenge at `now` (ms). An open one has failed once its time is over, even if the servers are late. */
export const stateAt = ({ status, endtime }: Pick<Challenge, 'status' | 'endtime'>, now: number) =>
  Number(status) === CHALLENGE_STATUS.open && now > timeToTimestamp(endtime) ? CHALLENGE_STATUS.failed : Number(status)

/** Name of the opponent. Until there is one, a text that says whether the challenge can still be accepted. */
export function opponentOf(
  { opponent_nickname, ...challenge }: Pick<Challenge, 'status' | 'endtime' | 'opponent_nickname'>,
  now: number,
) {
  const state = stateAt(challenge, now)
  if (opponent_nickname || state === CHALLENGE_STATUS.taken) return opponent_nickname
  return state === CHALLENGE_STATUS.open ? '申请出战' : '无人应战'
}

export const challengeKinds = [
  { title: '个人约战', list: v1.personalList, detail: v1.personalDetail },
  { title: '社群约战', list: v1.groupList, detail: v1.findGroupDetail },
] as const

export const fetchChallenges = async (kind: number, status: number, ismy: 0 | 1, page = 1) =>
  withRows(
    await challengeKinds[kind].list<Paged<Challenge>>({ page: firstAsZero(page), status, ismy }),
    challenge => challenge,
  )

const blank = {
  ...{ id: 0, a_theme: '', title: '', startime: '', endtime: '', status: 0, bgicon: '', tel: '', remark: '' },
  ...{ launch_userid: 0, launch_nickname: '', launch_head: '', opponent_userid: 0 },
  ...{ opponent_nickname: '', opponent_head: '', opponent_address: '', opponent_tel: '', opponent_remark: '' },
}

/** Loads a challenge. If its `kind` is unknown, tries both kinds, and ignores the refusal of the wrong one. */
export async function fetchChallenge(id?: string, kind?: string) {
  const asked = kind === undefined ? challengeKinds : [challengeKinds[Number(kind)]]
  const answers = await Promise.allSettled(asked.map(({ detail }) => detail({ id })))
  const record = answers.map(answer => answer.status === 'fulfilled' && answer.value).find(isThere)
  if (record) return hideNumbers(parseRecord(record, blank))
  for (const answer of answers) if (answer.status === 'rejected') throw answer.reason
  return undefined
}
export type ChallengeRecord = typeof blank

/** Hides the phone numbers of an accepted challenge from all other users, even if the servers send them. */
function hideNumbers(challenge: ChallengeRecord): ChallengeRecord {
  const { status, launch_userid, opponent_userid } = challenge
  const isOurs = [launch_userid, opponent_userid].map(Number).includes(session.vuex_user.id ?? 0)
  return Number(status) !== CHALLENGE_STATUS.taken || isOurs ? challenge : { ...challenge, tel: '', opponent_tel: '' }
}
