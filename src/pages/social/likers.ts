import { addon } from '@/core/api/addon'
import type { Paged } from '@/core/api/client'
import { take } from '@/core/records'
import { learnFollow } from '@/ui/follows'
import { usePagedList } from '@/ui/paged-list'

export interface Liker {
  user_id: number
  /** 1 the user follows them. */
  meit: number
  userinfo?: { nickname: string; avatar: string }
}

/** The first of those who like a post. */
export const useLikers = (dynamic_id?: string) =>
  usePagedList(
    async () => {
      const likers = take(await addon.likePeople<Paged<Liker>>({ dynamic_id, limit: 15, page: 1 }), {
        data: [] as Liker[],
      })
      for (const { user_id, meit } of likers.data) learnFollow(user_id, meit === 1)
      return likers
    },
    { whole: true },
  )
