import { webPageUrl, showWebPage } from '@/core/content/web-page'
import type { PageNavigation } from '@/platform/pages'

/** An activity that a host of the city's events has published. */
export interface Activity {
  id: number
  title: string
  cover: string
  start_time: string
  sp_stime: string
  sp_etime: string
  /** State of the sign-up: 1 not open yet, 2 open, otherwise over; 0 or undefined if there is none. */
  sp_status?: number | string
  /** State of the activity: 1 not begun yet, 2 running, otherwise over. */
  act_status?: number | string
  /** 1 and 5 sports meetings, 2 a call for volunteers, 3 an online marathon, 4 anything else. */
  act_type: number | string
  /**
   * A page of the app, or a web page. After a web page's "?" comes the id that its site uses for the activity:
   * "https://…?7".
   */
  app_jump_url?: string
  app_jump_url_type?: number | string
  /** Set if the activity needs a password. */
  switch?: number | string
}

export function stateOf({ sp_status, act_status }: Activity) {
  const signUp = Number(sp_status ?? 0)
  const state = signUp || Number(act_status ?? 0)
  if (state === 1) return { state: '未开始', look: 'sun' } as const
  if (state === 2) return { state: '进行中', look: '' } as const
  return { state: signUp ? '报名结束' : '活动结束', look: 'over' } as const
}

const isSet = (value?: number | string) => !!Number(value ?? 0)

export function openActivity(activity: Activity, { open }: PageNavigation) {
  const { id, act_type, app_jump_url: address } = activity
  switch (Number(act_type)) {
    case 1:
    case 5:
      if (address) return showHosted(activity)
      if (isSet(activity.switch)) return open('/pages/sportsmeeting/password', { id, type: 1 })
      return open('/pages/sportsmeeting/detail', { id })
    case 2:
      return open(address || './game_activity', { id })
    case 3:
      return open('/pages/onlineMarathon/onlineSign', { matchId: id })
    case 4:
      if (isSet(activity.app_jump_url_type)) return showHosted(activity)
      return address ? open(address, { id }) : undefined
  }
}

/** Opens an activity's web page, without `from: 'APP'` in the address. Nothing opens if no id follows the "?". */
function showHosted({ app_jump_url = '', title, cover }: Activity) {
  const [page, id] = app_jump_url.split('?')
  if (id) showWebPage({ path: webPageUrl(id, page, { from: undefined }), title, cover })
}
