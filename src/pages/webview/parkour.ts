import { v1 } from '@/core/api/v1'
import { postToFeed } from '@/core/content/feed-post'
import { oss } from '@/core/content/images'
import type { WebPage } from '@/core/session/session'
import { withoutToken } from '@/core/content/web-page'
import { busy } from '@/platform/dialogs'
import { download } from '@/platform/http'
import { share, type ShareRequest } from '@/platform/share'

/** Whether a walking event may be shared, and the texts, picture and link for that, as its organisers have set them. */
interface Walk {
  /** 1 if it may be shared. */
  ifshare: number | string
  share_title: string
  share_wenan: string
  share_icon: string
  share_link: string
}

export const walkingDetails = (id: string | number) => v1.walkingDetails<Walk>({ id })

/** Text and picture that the web page wants to be shared. */
export type ShareTexts = { summary: string; imageUrl: string }

/**
 * Shares a walking event by another app or, without `to`, as a post in the city's feed. A tap on the post opens the web
 * page again. Returns the servers' message about the post.
 */
export async function shareWalkingEvent(
  to: ShareRequest['to'] | undefined,
  id: string | number,
  web: Partial<WebPage>,
  texts?: ShareTexts,
) {
  const { title, href, image, summary, picture } = await collectContent(id, texts).finally(busy())
  if (picture.statusCode !== 200) return undefined

  if (to) {
    await share({ to, kind: 'link', title, summary, href, imageUrl: picture.tempFilePath }).catch(() => {})
    return undefined
  }
  const extend = encodeURIComponent(JSON.stringify(withoutToken(web)))
  return postToFeed({ content: title, image, urltype: 3, extend })
}

async function collectContent(id: string | number, texts?: ShareTexts) {
  const { share_title: title, share_link: href, share_icon, share_wenan } = await walkingDetails(id)
  const image = oss(share_icon)
  const { summary, imageUrl } = texts ?? { summary: share_wenan, imageUrl: image }
  return { title, href, image, summary, picture: await download({ url: oss(imageUrl) }) }
}
