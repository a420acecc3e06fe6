import { v1 } from '@/core/api/v1'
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

export const walkingDetails = (id: string | number) => v1.walkingDetails<Walk>({ id })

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
  const { share_title: title, share_link: href } = walk
  const image = oss(walk.share_icon)
  const { summary, imageUrl } = texts ?? { summary: walk.share_wenan, imageUrl: image }
  const { statusCode, tempFilePath } = await download({ url: imageUrl })
  if (statusCode !== 200) return

  if (to) return share({ to, kind: 'link', title, summary, href, imageUrl: tempFilePath }).catch(() => {})
  const extend = encodeURIComponent(JSON.stringify(withoutToken(web)))
  toast(await postToFeed({ content: title, image, urltype: 3, extend }))
}
