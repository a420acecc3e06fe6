import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { learnFollow } from '@/ui/people/follows'
import { withRows } from '@/ui/lists/paged-list'

/** Somebody in a community or an activity. */
export interface Face {
  /** The user, whom one can follow. */
  userid: number
  nickname: string
  headimage: string
  /** 1: the viewer follows them. */
  isfollw: number
}

/** `id` is that of the membership. */
export interface Member extends Face {
  id: number
  membertype: number
}

/** Lists people with buttons that follow them. */
export const toPeople = (list: { data: Face[] }) =>
  withRows(list, ({ userid: id, nickname, headimage: avatar, isfollw }) => {
    learnFollow(id, Number(isfollw) === 1)
    return { id, nickname, avatar }
  })

export const fetchMembers = async (id: string, page = 1) =>
  withRows(await v1.sports_groupMembers<Paged<Member>>({ page, limit: 10, id }), member => ({
    ...member,
    membertype: Number(member.membertype),
  }))
