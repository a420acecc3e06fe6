import { ask } from './dialogs'
import { readFile } from './files'
import { saveToAlbum } from './pick'
import { hasMockServer, simulatePhone } from './mock-phone'
import { copyText } from './system'

const APP_NAMES = { wechat: '微信', moments: '微信朋友圈', qq: 'QQ', weibo: '微博' }

export interface ShareRequest {
  to: keyof typeof APP_NAMES
  kind: 'link' | 'image' | 'video'
  title?: string
  summary?: string
  href?: string
  /** Path or address of the picture or video that is shared. */
  imageUrl?: string
}

export class ShareFailure extends Error {
  /** -8: the app is not installed, -2: cancelled, -3: anything else. */
  constructor(readonly code: -8 | -2 | -3) {
    super(`Not shared (${code})`)
  }
}

/**
 * Shares something through the phone's own dialog, and returns true. If the browser can't open that, copies the link or
 * saves the file, tells the user how to share it themselves, and returns false.
 */
export async function share(shared: ShareRequest): Promise<boolean> {
  const data = await shareData(shared)
  if (navigator.canShare?.(data)) {
    try {
      await navigator.share(data)
      return true
    } catch (reason) {
      throw new ShareFailure(reason instanceof DOMException && reason.name === 'AbortError' ? -2 : -3)
    }
  }
  if (!hasMockServer) return shareByHand(shared)
  const answer = await simulatePhone(APP_NAMES[shared.to], ['分享成功', '客户端未安装'])
  if (answer !== 0) throw new ShareFailure(answer === 1 ? -8 : -2)
  return true
}

async function shareByHand({ to, kind, href = '', imageUrl = '' }: ShareRequest) {
  const isLink = kind === 'link'
  if (!isLink) await saveToAlbum(imageUrl)
  else if (!(await copyText(href))) return false
  const content = isLink
    ? `链接已复制，打开${APP_NAMES[to]}粘贴就能分享`
    : `已保存到手机，打开${APP_NAMES[to]}选择它就能分享`
  await ask({ content, confirmText: '知道了', showCancel: false })
  return false
}

async function shareData({ kind, title, summary, href, imageUrl = '' }: ShareRequest): Promise<ShareData> {
  if (kind === 'link') return { title, text: summary, url: href }
  const file = await readFile(imageUrl)
  return { title, files: file && [new File([file], imageUrl.split('/').at(-1) ?? 'file', { type: file.type })] }
}
