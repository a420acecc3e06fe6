import { v1 } from '@/core/api/v1'
import { Refusal } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import { webPageUrl, showWebPage } from '@/core/content/web-page'
import { busy, toast } from '@/platform/dialogs'
import type { PageNavigation } from '@/platform/pages'
import { sys } from '@/platform/system'
import { fetchMeeting } from './meeting'
import type { Period } from './period'
import { puzzlePage, type PuzzleActivity } from './puzzle'

/** An activity in the list: a meeting (`type` 1) or a puzzle (`type` 2). */
export interface OnlineActivity extends Period {
  id: number
  type: number | string
  title: string
  images: string
  /** The picture at the top of the activity's web page. */
  img: string
  /** 1: users must enter a password. */
  switch: number | string
  /** 1: the activity has its own web page or is a clock-in challenge. It doesn't say whether the sign-up is open. */
  sign_up_open: number | string
}

export const isPuzzle = ({ type }: Pick<OnlineActivity, 'type'>) => Number(type) === 2

/** Opens the page of an activity that is due for this user, such as the one to enter its password. */
export async function openActivity(activity: OnlineActivity, navigation: PageNavigation) {
  const { id, type, img: cover } = activity
  if (Number(activity.switch)) return navigation.open('./password', { id, type })
  if (isPuzzle(activity)) return openPuzzle(id, navigation, '活动尚未开始')
  if (Number(activity.sign_up_open) !== 1) return navigation.open('./detail', { id })
  const meeting = await loadActivity(fetchMeeting(String(id)))
  if (!meeting || !navigation.isOnTop()) return
  const { h5_url, title } = meeting
  if (!h5_url) return navigation.open('./customActivities/index', { id })
  showWebPage({ title, cover, path: webPageUrl(id, h5_url, { statusBarHeight: sys().statusBarHeight }) })
}

/** Opens the page of a puzzle that is due now, or says why there is none. */
export async function openPuzzle(id: number | string, { open }: PageNavigation, early = '') {
  const puzzle = await loadActivity(v1.spellActivityDetail({ id }).then(answer => parseRecord(answer, NO_PUZZLE)))
  if (!puzzle) return
  const page = puzzlePage(puzzle)
  if (page === 'missed') toast('未参加活动')
  else if (page === 'early') toast(early)
  else open(`/pages/marathon/puzzle/${page}`, { id })
}
const NO_PUZZLE: PuzzleActivity = { star_time: '', end_time: '', lottery_time: '', selectSpell: undefined }

/** Shows a loading message and returns the activity. If the servers refuse it, tells the user and returns undefined. */
async function loadActivity<Found>(activity: Promise<Found>) {
  const done = busy('加载中')
  try {
    return await activity
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    toast('活动加载失败')
    return undefined
  } finally {
    done()
  }
}
