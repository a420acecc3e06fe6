import { addon } from '@/core/api/addon'
import { isRecord, parseRecord } from '@/core/api/records'
import { noteFollow } from '@/ui/people/follows'

type State = 'othsi' | 'other' | 'meit' | 'mef'
/** `user_id` follows `follow_id`; `avatar` and `nickname` are those of the listed person. */
type Row = { avatar: string; nickname: string; user_id: number; follow_id: number } & { [Name in State]?: number }

/**
 * `person` and `state` name the fields with the id of the listed person and the state of the follow: they differ
 * between endpoints. `stays`: a person's page opens above the list, instead of replacing it.
 */
export const followLists = {
  myFans: { title: '我的粉丝', ask: 'myfans', person: 'user_id', state: 'othsi', stays: false },
  myFollows: { title: '我的关注', ask: 'myfollow', person: 'follow_id', state: 'other', stays: false },
  fans: { title: 'TA的粉丝', ask: 'hisfans', person: 'user_id', state: 'meit', stays: true },
  follows: { title: 'TA的关注', ask: 'hisfollow', person: 'follow_id', state: 'mef', stays: false },
} as const

/** Loads a page of people. `see_id` is the user whose list it is, if not the signed-in one. */
export async function loadPeople(list: keyof typeof followLists, page: number, see_id?: string) {
  const { ask, person, state } = followLists[list]
  const people = parseRecord(await addon[ask]({ see_id, page }), { data: [] as Row[] })
  return {
    ...people,
    data: people.data.filter(isRecord).map(row => {
      const { avatar, nickname, [person]: id, [state]: told } = row
      const value = Number(told ?? NaN)
      // In the list of those whom the user follows, state 2 means that the follow has ended. With any other state, or
      // none, the user still follows them.
      if (state === 'other') noteFollow(id, value !== 2)
      else if (value === 0 || value === 1) noteFollow(id, value === 1)
      return { id, avatar, nickname }
    }),
  }
}
