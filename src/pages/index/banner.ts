import { v1 } from '@/core/api/v1'
import { listOrEmpty, parseRecord } from '@/core/api/records'
import { webPageUrl, showWebPage } from '@/core/content/web-page'
import type { PageNavigation } from '@/platform/pages'

export interface Banner {
  title: string
  /** The banner's picture. */
  cover: string
  /** The cover of the web page that the banner opens. */
  img: string
  /** "1" if a tap on the banner opens something. */
  islink: string | number
  /** Path of a page in the app. For a web page, its address, maybe with an id behind a "?". */
  url: string
  /** 0 or empty if the banner opens a page of the app, and not a web page. */
  link_type: string | number
  /** 1 if the activity needs a password. */
  activity_ispass?: string | number
  activity_id?: string | number
}

/** Loads the banners for one place in the app. */
export const fetchBannersAt = async (position: number, push_channel?: number) =>
  await listOrEmpty(v1.getBanner<Banner[]>({ position, push_channel }))

export const isLink = ({ islink }: Banner) => Number(islink) === 1

export async function openBanner(banner: Banner, { open }: PageNavigation) {
  if (!isLink(banner)) return
  if (Number(banner.link_type) !== 0) return void showWebPage(webPageOf(banner))
  if (Number(banner.activity_ispass) !== 1) return void open(banner.url)

  const { activity_id: id } = banner
  const { user_pass_status } = parseRecord(await v1.GetActivityList({ id }), { user_pass_status: 0 })
  if (user_pass_status === 1) open(banner.url)
  else open('/pages/sportsmeeting/password', { id, type: 1 })
}

function webPageOf({ url, title, img }: Banner) {
  const [page, id] = url.split('?')
  return { path: id ? webPageUrl(id, page) : url, title, cover: img, from: 'APP' }
}
