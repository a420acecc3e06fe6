import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { noteFollow } from '@/ui/people/follows'
import { withRows } from '@/ui/lists/paged-list'

/** A member of a community, or a participant of an activity. */
export interface CommunityPerson {
  /** Id of the user, not of the membership. */
  userid: number
  nickname: string
  headimage: string
  /** 1 if the signed-in user follows this person. */
  isfollw: number
}

/** `id` is the id of the membership, not of the user. */
export interface Member extends CommunityPerson {
  id: number
  membertype: number
}

/** Converts members to rows for `PeopleList`, and remembers which of them the user follows. */
export const toPeople = (list: { data: CommunityPerson[] }) =>
  withRows(list, ({ userid: id, nickname, headimage: avatar, isfollw }) => {
    noteFollow(id, Number(isfollw) === 1)
    return { id, nickname, avatar }
  })

export const fetchMembers = async (id: string, page = 1) =>
  withRows(await v1.sports_groupMembers<Paged<Member>>({ page, limit: 10, id }), member => ({
    ...member,
    membertype: Number(member.membertype),
  }))
