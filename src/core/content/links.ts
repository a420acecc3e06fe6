import { toast } from '@/platform/dialogs'
import { addressedPage } from '@/platform/pages'
import { copyText, openOutside } from '@/platform/system'
import { config } from '../config'
import { session } from '../session/session'

/** Completes the address of a picture from the main server. An address with a host stays as it is. */
export const cdnurl = (path: string) =>
  /^(([a-z]+:)?\/\/|data:image\/)/.test(path) ? path : `${session.vuex_config.upload?.cdnurl || config.cdnurl}${path}`

/** Opens the file behind a path in the image store, outside of the app. */
export function navigate({ href }: { href?: string }) {
  if (href && !href.includes('http')) openOutside(new URL(cdnurl(href), location.href).href)
}

/** Copies the URL of the open page, so that the user can send it to friends. */
export async function copyUrl() {
  if (await copyText(location.href)) toast('复制成功，请去粘贴发送给好友吧')
}

/**
 * Returns a parameter of the app's URL. Other services put parameters before the "#", the app itself puts them behind
 * it.
 */
export const getQueryString = (name: string) =>
  new URLSearchParams(location.search).get(name) ?? addressedPage()?.query[name]
