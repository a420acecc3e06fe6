import { busy, layFetched, toast } from '@/platform/dialogs'
import { share, type Shared } from '@/platform/share'

export interface Channel {
  label: string
  icon: string
  share(): unknown
}

/** Offers ways to share something. The sheet stays open after a share, unless the first one closes it. */
export const offerShares = (channels: Channel[], title?: string, closes = false) =>
  layFetched<void>(() => import('./ShareSheet.vue'), { channels, title, closes })

export interface ShareParams {
  /** The web page that is shared. */
  href?: string
  /** Shown with the link. */
  imageUrl?: string
  summary?: string
  title?: string
}

/** Offers the ways to share a web page. */
export function shareH5({ title = '分享', ...params }: ShareParams) {
  const to = (app: Shared['to']) => async () => {
    const done = busy('正在前往...')
    try {
      await share({ to: app, kind: 'link', title, ...params })
      toast('分享成功')
    } catch {
      toast('分享失败', { icon: 'error' })
    } finally {
      done()
    }
  }
  return offerShares([
    { label: '动态', icon: '/static/share/group-icon.png', share: () => toast('该渠道暂未开放') },
    { label: '微信', icon: '/static/share/wechat-icon.png', share: to('wechat') },
    { label: 'QQ', icon: '/static/share/QQ-icon.png', share: to('qq') },
    { label: '朋友圈', icon: '/static/share/wechat-group-icon.png', share: to('moments') },
  ])
}
