import { dataOf } from '@/core/answers'
import { $api } from '@/core/api/addon'
import type { Paged } from '@/core/reply'
import { learnFollow } from '@/ui/follows'

type State = 'othsi' | 'other' | 'meit' | 'mef'
type Row = { avatar: string; nickname: string; user_id?: number; follow_id?: number } & { [Name in State]?: number }

/** The servers call the follow by another name in each list. Where `stays` is set, a person opens above the list. */
export const followLists = {
  myFans: { title: '我的粉丝', ask: $api.myfans, state: 'othsi', stays: false },
  myFollows: { title: '我的关注', ask: $api.myfollow, state: 'other', stays: false },
  fans: { title: 'TA的粉丝', ask: $api.hisfans, state: 'meit', stays: true },
  follows: { title: 'TA的关注', ask: $api.hisfollow, state: 'mef', stays: false },
} as const

/** Loads a page of people; `see_id` is whose list it is, if not the user's own. */
export async function loadPeople(list: keyof typeof followLists, page: number, see_id?: string) {
  const { ask, state } = followLists[list]
  const people = dataOf(await ask<Paged<Row>>({ see_id, page }))
  return {
    ...people,
    data: people.data.map(row => {
      const { avatar, nickname, user_id, follow_id = user_id ?? 0 } = row
      const value = row[state]
      // Whom the user follows is followed, unless the follow has ended.
      if (state === 'other') learnFollow(follow_id, value !== 2)
      else if (value === 0 || value === 1) learnFollow(follow_id, value === 1)
      return { id: follow_id, avatar, nickname }
    }),
  }
}
