/** An activity as its community lists it. Times are texts, "2026-12-26 06:40:00". */
export interface ActivityLine {
  id: number
  title: string
  cover: string
  /** Place of its sport among all sports, from 1. */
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
  /** Who called people together. */
  create_nickname: '',
  iscreateor: 0,
  ismember: 0,
}
export type Activity = typeof blankActivity

/** What, when and where: the first half of the form, which the second goes on from. */
export const blankParameter = {
  /** The community, for an activity that is new. */
  sgid: 0,
  /** The activity that is changed. */
  activeId: 0,
  ...{ sportsitem_id: 0, sportValue: '' },
  /** From when, until when, and how long people can sign up. */
  ...{ startValue: '', endValue: '', asOfValue: '' },
  ...{ address: '', lng: 0, lat: 0 },
  /** The words and pictures so far; `create_nickname` is the activity's own name here. */
  ...{ create_nickname: '', cover: '', remark: '', remark_images: [] as string[] },
}
export type ActivityParameter = typeof blankParameter

export const parameterOf = (activity: Activity): ActivityParameter => ({
  ...blankParameter,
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

/** What the second half of the form asks for. */
export interface ActivityWords {
  title: string
  price_range: string
  cover: string
  remark: string
  remark_images: string[]
}

/** "2026-12-26 06:40:00" as 2026/12/26 */
export const dayIn = (time: string) => time.split(' ')[0].replaceAll('-', '/')
