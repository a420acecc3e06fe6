import { v1 } from '@/core/api/v1'
import { take } from '@/core/records'
import { learnFollow } from '@/ui/follows'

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
  take(list, { data: [] as Face[] }).data.map(({ userid: id, nickname, headimage: avatar, isfollw }) => {
    learnFollow(id, Number(isfollw) === 1)
    return { id, nickname, avatar }
  })

export async function fetchMembers(id: string, page = 1) {
  const members = take(await v1.sports_groupMembers({ page, limit: 10, id }), { data: [] as Member[], last_page: 1 })
  return { ...members, data: members.data.map(member => ({ ...member, membertype: Number(member.membertype) })) }
}
