import { endpointConfig } from '@/core/config'
import { postToFeed } from '@/core/content/feed-post'
import { readRecord } from '@/platform/pages'
import { share, type ShareRequest } from '@/platform/share'
import type { useShareToFeed } from '@/ui/sharing/share-to-feed'
import { offerShares } from '@/ui/sharing/share-sheet'
import type { Point } from '@/ui/maps/geometry'

/** Shown before a route is published, as it may begin at the user's front door. */
export const PRIVACY_NOTE = '所有人都能看到这条路线和它的起点。'

/** A workout that the servers have stored. */
export interface SavedWorkout {
  /** The track as JSON: pairs of longitude and latitude. */
  coordinate: string
  /** In seconds. */
  duration: number | string
  user_name: string
  avatar: string
  create_date: string
  kilometer: number | string
  pace: string
  calories: number | string
}

/** Reads the points of a stored workout's track. Invalid ones are left out. */
export function trackOf(coordinate: string): Point[] {
  const pairs = readRecord<unknown[]>(coordinate)
  if (!Array.isArray(pairs)) return []
  return pairs
    .filter(Array.isArray)
    .map(([longitude, latitude]: unknown[]) => ({ latitude: Number(latitude), longitude: Number(longitude) }))
    .filter(({ latitude, longitude }) => latitude && longitude)
}

interface SharedWorkout {
  id?: string
  title?: string
  time: string
  pace: string
  /** Name of the app in the shared link. */
  shownAs: string
  posting: ReturnType<typeof useShareToFeed>
}

/** Lets the user share a saved workout in the feed or with friends, as a link to a page of the server. */
export function shareWorkout({ id = '', title = '', time, pace, shownAs, posting }: SharedWorkout) {
  const root = endpointConfig.app_url || location.origin
  const href = `${root}/share/outdoor/index.html#/?id=${encodeURIComponent(id)}`

  const feed = posting(() => postToFeed({ content: [title, time, pace].join('/'), image: href, urltype: 2 }))
  const to = (app: ShareRequest['to']) => () =>
    share({
      to: app,
      kind: 'link',
      title: shownAs,
      summary: '我正在使用Quenlo体育进行户外运动,快来一起啊',
      href,
      imageUrl: '/static/my/about/logo.png',
    }).catch(() => {})

  return offerShares(
    { feed, wechat: to('wechat'), moments: to('moments') },
    { title: '分享', note: `分享后，${PRIVACY_NOTE}`, labels: { feed: '圈子', wechat: '微信好友' } },
  )
}
