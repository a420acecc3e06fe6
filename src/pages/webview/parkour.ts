import { api } from '@/core/api/v1'
import { postToFeed } from '@/core/feed-post'
import { oss } from '@/core/images'
import type { WebPage } from '@/core/session'
import { withoutToken } from '@/core/web-page'
import { toast } from '@/platform/dialogs'
import { download } from '@/platform/http'
import { share, type Shared } from '@/platform/share'

/** How a walking event is shared, as its organisers want it. */
interface Walk {
  /** 1: it may be. */
  ifshare: number | string
  share_title: string
  share_wenan: string
  share_icon: string
  share_link: string
}

export async function walkingDetails(id: string | number) {
  const { data } = await api.walkingDetails<Walk | null>(id)
  return Number(data.code) ? data.data : null
}

/** What the web page itself wants to be said and shown. */
export type ShareTexts = { summary: string; imageUrl: string }

/** Shares a walking event by an app of the phone or, without one, in the city's feed, where the web page opens again. */
export async function photography(
  to: Shared['to'] | undefined,
  id: string | number,
  web: Partial<WebPage>,
  texts?: ShareTexts,
) {
  const walk = await walkingDetails(id)
  if (!walk) return
  const { share_title: title, share_link: href } = walk
  const image = oss(walk.share_icon)
  const { summary, imageUrl } = texts ?? { summary: walk.share_wenan, imageUrl: image }
  const { statusCode, tempFilePath } = await download({ url: imageUrl })
  if (statusCode !== 200) return

  if (to) return share({ to, kind: 'link', title, summary, href, imageUrl: tempFilePath }).catch(() => {})
  const extend = encodeURIComponent(JSON.stringify(withoutToken(web)))
  const { data: reply } = await postToFeed({ content: title, image, urltype: 3, extend })
  toast(reply.msg)
}
