import { ask, toast } from '@/platform/dialogs'
import { saveToAlbum } from '@/platform/pick'
import { share, ShareFailure, type ShareRequest } from '@/platform/share'
import type { ShareAction, ShareActions } from './share-sheet'

/** The ways to save or share a finished poster. `title` is sent to other apps; `feed` posts the poster in this app. */
export function posterActions(path: string, { title, feed }: { title?: string; feed?: ShareAction }): ShareActions {
  const to = (app: ShareRequest['to']) => async () => {
    try {
      await share({ to: app, kind: 'image', title, imageUrl: path })
    } catch (error) {
      if (error instanceof ShareFailure && error.code === -8) toast('客户端未安装')
    }
  }
  const save = async () => {
    if (!(await ask({ title: '提示', content: '是否下载当前生成的海报？' }))) return
    await saveToAlbum(path)
    toast('已保存')
  }
  return { save, ...(feed && { feed }), moments: to('moments'), wechat: to('wechat'), qq: to('qq') }
}
