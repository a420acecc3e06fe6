import { addon } from '@/core/api/addon'
import { parseRecord } from '@/core/api/records'

export const blankEntry = {
  match: {} as { title?: string; cover?: string; affirms?: string; is_number_book?: number | string; cate?: Cate },
  group: {} as { title?: string },
  /** One of `MATCH_STATUS`. */
  match_status: 0 as number | string,
  joinUserNum: 0 as number | string,
  /** 1: there is a leaderboard. */
  is_ranking: 2 as number | string,
  /** The number on the runner's chest. */
  number_book: '',
}
/** `type` 1: the race follows a route with check points. */
interface Cate {
  type?: number | string
}
export type MatchEntry = typeof blankEntry

/** Loads the user's entry in an event, with the event's state. */
export const fetchEntry = async (matchId: string) =>
  parseRecord(await addon.signSuccess({ match_id: matchId }), blankEntry)

/** Values of `match_status`, the state of an event. */
export const MATCH_STATUS = { coming: 0, running: 1, over: 2 }
const STATES = ['赛事未开始', '赛事进行中', '赛事已结束']
export const stateText = ({ match_status }: MatchEntry) => STATES[Number(match_status)] ?? STATES[0]
