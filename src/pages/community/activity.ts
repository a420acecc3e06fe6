import type { DraftFile } from '@/ui/forms/upload'

/** An activity as its community lists it. Times are texts, "2026-12-26 06:40:00". */
export interface ActivityLine {
  id: number
  title: string
  cover: string
  /** The activity's sport, as its position in the list of all sports, counted from 1. */
  sportsitem_id: number
  startime: string
  endtime: string
  address: string
  members: number
}

export const blankActivity = {
  ...{ id: 0, title: '', cover: '', sportsitem_id: 0, startime: '', endtime: '', address: '', members: 0 },
  ...{ sign_time: '', price_range: '' },
  xunjing_sp: { title: '' },
  ...{ address_lng: 0, address_lat: 0, remark: '' },
  remark_images: [] as string[],
  /** Name of the user who organises the activity. */
  create_nickname: '',
  iscreateor: 0,
  ismember: 0,
}
export type CommunityActivity = typeof blankActivity

/** The first half of the form for an activity: sport, times and place. It is passed to the second half. */
export const blankActivityBasics = {
  /** Id of the community, but only for a new activity. */
  sgid: 0,
  /** Id of the activity that is being edited; 0 for a new one. */
  activeId: 0,
  ...{ sportsitem_id: 0, sportValue: '' },
  /** Start and end of the activity, and until when users can sign up for it. */
  ...{ startValue: '', endValue: '', asOfValue: '' },
  ...{ address: '', lng: 0, lat: 0 },
  /** Texts and pictures of the activity that is being edited. `create_nickname` holds its title. */
  ...{ create_nickname: '', cover: '', remark: '', remark_images: [] as string[] },
}
export type ActivityBasics = typeof blankActivityBasics

export const activityBasicsOf = (activity: CommunityActivity): ActivityBasics => ({
  ...blankActivityBasics,
  activeId: activity.id,
  sportsitem_id: activity.sportsitem_id,
  sportValue: activity.xunjing_sp.title,
  startValue: activity.startime,
  endValue: activity.endtime,
  asOfValue: activity.sign_time,
  address: activity.address,
  lng: activity.address_lng,
  lat: activity.address_lat,
  create_nickname: activity.title,
  cover: activity.cover,
  remark: activity.remark,
  remark_images: activity.remark_images,
})

/** The fields in the second half of the form for an activity. */
export interface ActivityDescription {
  title: string
  price_range: string
  poster: DraftFile[]
  remark: string
  pictures: DraftFile[]
}

/** "2026-12-26 06:40:00" as 2026/12/26 */
export const dayIn = (time: string) => time.split(' ')[0].replaceAll('-', '/')
