import { toast } from '@/platform/dialogs'
import { addressedPage } from '@/platform/pages'
import { copyText, openOutside } from '@/platform/system'
import { config } from './config'
import { session } from './session'

/** Completes the address of a picture from the main server. An address with a host stays as it is. */
export const cdnurl = (path: string) =>
  /^(([a-z]+:)?\/\/|data:image\/)/.test(path) ? path : `${session.vuex_config.upload?.cdnurl || config.cdnurl}${path}`

/** Shows something from the image store in a window of its own. */
export function navigate({ href }: { href?: string }) {
  if (href && !href.includes('http')) openOutside(new URL(cdnurl(href), location.href).href)
}

/** Copies the address of what is on the screen, to be sent to friends. */
export async function copyUrl() {
  if (await copyText(location.href)) toast('复制成功，请去粘贴发送给好友吧')
}

/** Returns a value from the app's address. Other services write it before the "#", and the app behind it. */
export const getQueryString = (name: string) =>
  new URLSearchParams(location.search).get(name) ?? addressedPage()?.query[name]
