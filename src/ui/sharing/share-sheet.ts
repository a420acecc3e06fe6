import { busy, openLazyOverlay, toast } from '@/platform/dialogs'
import { share, type ShareRequest } from '@/platform/share'

/** Where things can be shared or saved: in the photo album, in the app's feed, or in other apps. */
export const CHANNELS = {
  save: { label: '保存', icon: '/static/my/share/dow.png' },
  feed: { label: '动态', icon: '/static/my/share/dt.png' },
  moments: { label: '朋友圈', icon: '/static/my/share/pyq.png' },
  wechat: { label: '微信', icon: '/static/my/share/wx.png' },
  qq: { label: 'QQ', icon: '/static/my/share/qq.png' },
  weibo: { label: '微博', icon: '/static/myphoto/wb.png' },
}
export type ShareChannel = keyof typeof CHANNELS

/**
 * Called when the user taps a channel, such as the photo album. If it is `done`, the channel is marked as posted, and
 * another tap only shows a message.
 */
export type ShareAction = (() => unknown) & { readonly done?: boolean }
/** The channels to offer, in this order. */
export type ShareActions = Partial<Record<ShareChannel, ShareAction>>
export type ChannelLabels = Partial<Record<ShareChannel, string>>

interface SheetOptions {
  title?: string
  /** What people should know before they share. */
  note?: string
  /** Names for the channels, such as the photo album, that this page calls differently. */
  labels?: ChannelLabels
  /** The first share closes the sheet; else it stays open. */
  closes?: boolean
}

export const offerShares = (actions: ShareActions, options: SheetOptions = {}) =>
  openLazyOverlay<void>(() => import('./ShareSheet.vue'), { actions, ...options })

export interface ShareParams {
  /** The web page that is shared. */
  href?: string
  /** Address of a picture for the link. Not used yet: `share` passes on only the link and its texts. */
  imageUrl?: string
  summary?: string
  title?: string
}

/** Offers the ways to share a web page. */
export function shareH5({ title = '分享', ...params }: ShareParams) {
  const to = (app: ShareRequest['to']) => async () => {
    const done = busy('正在前往...')
    try {
      if (await share({ to: app, kind: 'link', title, ...params })) toast('分享成功')
    } catch {
      toast('分享失败', { icon: 'error' })
    } finally {
      done()
    }
  }
  return offerShares({
    feed: () => toast('该渠道暂未开放'),
    wechat: to('wechat'),
    qq: to('qq'),
    moments: to('moments'),
  })
}
