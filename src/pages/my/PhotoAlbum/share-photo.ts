import { HttpFailure } from '@/platform/http'
import { busy, toast } from '@/platform/dialogs'
import { readFile, storeFile } from '@/platform/files'
import type { Page } from '@/platform/pages'
import { saveToAlbum } from '@/platform/pick'
import { share, ShareFailure, type ShareRequest } from '@/platform/share'
import { offerShares } from '@/ui/sharing/share-sheet'
import { kindOf, type Photo } from './album'

/** Lets the user share or save a photo or video of an event. */
export function sharePhoto(page: Page, { imgUrl, ext }: Photo) {
  const kind = kindOf(ext) === 'picture' ? 'image' : 'video'
  const to = (app: ShareRequest['to']) => async () => {
    try {
      await share({
        to: app,
        kind,
        imageUrl: imgUrl,
        summary: app === 'weibo' ? '这个是分享到微博图文的标题' : undefined,
      })
    } catch (error) {
      if (error instanceof ShareFailure && error.code === -8) toast('客户端未安装')
    }
  }
  async function save() {
    const done = busy()
    try {
      const file = await readFile(imgUrl)
      if (!file) throw new HttpFailure('request:fail')
      await saveToAlbum(await storeFile(file, imgUrl.split('/').at(-1)))
      toast('保存成功')
    } catch {
      toast('保存失败')
    } finally {
      done()
    }
  }
  const feed = () => page.open('/pages/social/add', { photoImg: imgUrl })
  return offerShares(
    {
      wechat: to('wechat'),
      moments: to('moments'),
      weibo: to('weibo'),
      save,
      ...(kind === 'image' && { feed }),
    },
    { title: '分享', closes: true, labels: { wechat: '微信好友', weibo: '新浪微博', save: '保存本机', feed: '圈子' } },
  )
}
