import { v1 } from '@/core/api/v1'
import { parseList, parseRecord } from '@/core/api/records'
import { useContent } from '@/ui/page/content'

/** A sports community as lists show it. */
export interface CommunityLine {
  id: number
  title: string
  headimage: string
  /** Names of the community's sports, joined by commas. */
  tagname: string
  remark: string
  members: number | string
}

export const tagsOf = (names: string | null) => (names ?? '').split(',').filter(Boolean)

/** A user's role in a community, as `membertype` has it. */
export const role = { stranger: -1, member: 0, deputy: 1, president: 2 }

const blank = {
  ...{ id: 0, title: '', headimage: '', tagname: '', remark: '', members: 0, createtime: '' },
  ...{ province: '', city: '', area: '', address: '', lng: 0, lat: 0 },
  /** The first members of the community. */
  member: { data: [] as { id: number; headimage: string }[] },
  /** How many members did sport today, and this week. */
  curdate: { num: 0 },
  weekdate: { num: 0 },
  /** Calories that the members have burnt this week, in kcal, and the community's rank. */
  cityrank: undefined as { sh?: number } | undefined,
  arearank: undefined as { rownum?: number } | undefined,
  /** 1 if users need approval to join. They are then asked for a reason. */
  isAuth: 0,
  membertype: role.stranger,
  /** 1: the user is a member. */
  ismy: 0,
  /** 1 if the user's request to join waits for approval. Some servers only say so in the reply to such a request. */
  isapply: undefined as number | undefined,
}
export type Community = typeof blank

/** Resolves once the latest change is over. Changes are sent one by one, as each sends all settings. */
let lastChange: Promise<unknown> = Promise.resolve()

async function loadCommunity(id: string) {
  const community = parseRecord(await v1.sports_groupDetail({ id }), blank)
  const { membertype, isAuth, ismy } = community
  const member = parseRecord(community.member, blank.member)
  return { ...community, member, membertype: Number(membertype), isAuth: Number(isAuth), ismy: Number(ismy) }
}

/** Loads a community once all changes by the user have been sent. */
export async function fetchCommunity(id: string) {
  await lastChange
  return loadCommunity(id)
}

/** Changes some settings of a community. The servers expect all settings, so the present ones are loaded first. */
export function changeCommunity(id: string, change: Partial<Community>) {
  const changed = lastChange.then(async () => {
    const { title, headimage, remark, province, city, area, address, lng, lat, isAuth } = {
      ...(await loadCommunity(id)),
      ...change,
    }
    await v1.sportsGroupEdit({ id, title, headimage, remark, province, city, area, address, lng, lat, isAuth })
  })
  lastChange = changed.catch(() => {})
  return changed
}

export interface Sport {
  id: number
  title: string
  icon_url: string
}

/** Loads all sports. Activities refer to a sport by its position in this list, counted from 1. */
export const fetchSports = async () => parseList(await v1.sportsItme<Sport[]>())
export const useSports = () => useContent(fetchSports)
