import { addon } from '@/core/api/addon'
import type { Paged } from '@/core/api/client'
import { noteFollow } from '@/ui/people/follows'
import { usePagedList, withRows } from '@/ui/lists/paged-list'

export interface Liker {
  user_id: number
  /** 1 if the signed-in user follows this person. */
  meit: number
  userinfo?: { nickname: string; avatar: string }
}

/** The first 15 users who like a post. */
export const useLikers = (dynamic_id?: string) =>
  usePagedList(
    async () => {
      const likers = await addon.likePeople<Paged<Liker>>({ dynamic_id, limit: 15, page: 1 })
      return withRows(likers, liker => {
        noteFollow(liker.user_id, Number(liker.meit) === 1)
        return liker
      })
    },
    { whole: true },
  )
