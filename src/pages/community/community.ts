import { v1 } from '@/core/api/v1'
import { take, takeList } from '@/core/records'
import { useContent } from '@/ui/page/content'

/** A sports community as lists show it. */
export interface CommunityLine {
  id: number
  title: string
  headimage: string
  /** Its sports, joined by commas. */
  tagname: string
  remark: string
  members: number | string
}

export const tagsOf = (names: string | null) => (names ?? '').split(',').filter(Boolean)

/** What somebody is in a community. */
export const role = { stranger: -1, member: 0, deputy: 1, president: 2 }

const blank = {
  ...{ id: 0, title: '', headimage: '', tagname: '', remark: '', members: 0, createtime: '' },
  ...{ province: '', city: '', area: '', address: '', lng: 0, lat: 0 },
  /** The first of them. */
  member: { data: [] as { id: number; headimage: string }[] },
  /** Who did sport today, and this week. */
  curdate: { num: 0 },
  weekdate: { num: 0 },
  /** What they have burnt together this week, in kcal, and their place among the communities. */
  cityrank: undefined as { sh?: number } | undefined,
  arearank: undefined as { rownum?: number } | undefined,
  /** 1: whoever wants to join gives a reason and is answered later. */
  isAuth: 0,
  membertype: role.stranger,
  /** 1: the user is a member. */
  ismy: 0,
  /** 1: the user has asked to join, and nobody has answered yet. Some servers say so only when asked again. */
  isapply: undefined as number | undefined,
}
export type Community = typeof blank

/** Changes go one after the other: each is put into the record as the one before has left it. */
let changes: Promise<unknown> = Promise.resolve()

async function ask(id: string) {
  const community = take(await v1.sports_groupDetail({ id }), blank)
  const { membertype, isAuth, ismy } = community
  const member = take(community.member, blank.member)
  return { ...community, member, membertype: Number(membertype), isAuth: Number(isAuth), ismy: Number(ismy) }
}

/** With what the user has just changed, also where that is still on its way. */
export async function fetchCommunity(id: string) {
  await changes
  return ask(id)
}

/** The servers take all settings at once; others may have changed some since the user looked. */
export function changeCommunity(id: string, change: Partial<Community>) {
  const changed = changes.then(async () => {
    const { title, headimage, remark, province, city, area, address, lng, lat, isAuth } = {
      ...(await ask(id)),
      ...change,
    }
    await v1.sportsGroupEdit({ id, title, headimage, remark, province, city, area, address, lng, lat, isAuth })
  })
  changes = changed.catch(() => {})
  return changed
}

export interface Sport {
  id: number
  title: string
  icon_url: string
}

/** All sports. Activities name theirs by its place in this list, counted from 1. */
export const fetchSports = async () => takeList(await v1.sportsItme<Sport[]>())
export const useSports = () => useContent(fetchSports)
