import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { learnFollow } from '@/ui/people/follows'
import { withRows } from '@/ui/lists/paged-list'

/** A member of a community, or a participant of an activity. */
export interface Face {
  /** Id of the user, by which they can be followed. */
  userid: number
  nickname: string
  headimage: string
  /** 1 if the viewer follows them. */
  isfollw: number
}

/** `id` is that of the membership. */
export interface Member extends Face {
  id: number
  membertype: number
}

/** Converts members to rows for `PeopleList`, and remembers whom of them the user follows. */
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
