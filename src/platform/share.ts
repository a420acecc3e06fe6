import { readFile } from './files'
import { askPhone } from './stand-in'

const APPS = { wechat: '微信', moments: '微信朋友圈', qq: 'QQ', weibo: '微博' }

export interface Shared {
  to: keyof typeof APPS
  kind: 'link' | 'image' | 'video'
  title?: string
  summary?: string
  href?: string
  /** Path or address of the picture, of the film where that is shared. */
  imageUrl?: string
}

export class ShareFailure extends Error {
  /** -8: the app is not installed, -2: cancelled, -3: anything else. */
  constructor(readonly code: -8 | -2 | -3) {
    super(`Not shared (${code})`)
  }
}

/** Hands something to a messaging app, through the phone's own sheet where the browser may open it. */
export async function share(shared: Shared) {
  const data = await shareData(shared)
  if (navigator.canShare?.(data)) {
    try {
      return await navigator.share(data)
    } catch (reason) {
      throw new ShareFailure(reason instanceof DOMException && reason.name === 'AbortError' ? -2 : -3)
    }
  }
  const answer = await askPhone(APPS[shared.to], ['分享成功', '客户端未安装'])
  if (answer !== 0) throw new ShareFailure(answer === 1 ? -8 : -2)
}

async function shareData({ kind, title, summary, href, imageUrl = '' }: Shared): Promise<ShareData> {
  if (kind === 'link') return { title, text: summary, url: href }
  const file = await readFile(imageUrl)
  return { title, files: file && [new File([file], imageUrl.split('/').at(-1) ?? 'file', { type: file.type })] }
}
