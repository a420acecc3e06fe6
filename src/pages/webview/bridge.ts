import { ref, watchEffect } from 'vue'
import { globalData } from '@/core/app/app'
import { usePrivateDraft } from '@/core/account/private-draft'
import { isRecord } from '@/core/api/records'
import { session, setSession, signedIn } from '@/core/session/session'
import { GOAL_COUNT_KEY, GOAL_TIME_KEY } from '@/core/storage-keys'
import { replaceToken, completeServerUrl, isTrustedAddress } from '@/core/content/web-page'
import { openDocument } from '@/platform/documents'
import { download } from '@/platform/http'
import { actsWhenOpened, type PageNavigation, resolveTarget, useDraft, usePage } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import { oneAtATime } from '@/ui/actions/guards'

/** What a web page asks the app to do. */
export interface WebPageMessage {
  action: string
  /** What the web page wants to open: a page of the app, or a file by its address. */
  url?: string
  /** Values for the page below, or the order that the user is to pay. */
  data?: Record<string, unknown>
  storage?: Record<string, unknown> | null
  /** Text and picture for sharing the web page. */
  parmar?: { summary: string; imageUrl: string }
  obj?: string
}

interface Host extends Pick<PageNavigation, 'open' | 'replace' | 'back'> {
  /**
   * Whether the web page is from our own servers. Other web pages can't store data, download files, take payments, or
   * open pages of the app that save something by themselves.
   */
  isTrusted: boolean
}
export type Actions = Record<string, (message: WebPageMessage, host: Host) => unknown>

/** The pages of the app that show a web page. */
const HOST_PAGES = ['pages/webview/webview', 'pages/webview/noHealdWebview']

const GOAL_KEYS = [GOAL_TIME_KEY, GOAL_COUNT_KEY]

const actions: Actions = {
  navigateTo: ({ url = '' }, { open }) => open(url),
  redirectTo: ({ url = '' }, { replace }) => replace(url),
  navigateBack({ data }, { back, isTrusted }) {
    if (isTrusted && data?.url) globalData.navigateBackData[String(data.url)] = data
    back()
  },
  toSport({ storage, url = '' }, { open, isTrusted }) {
    for (const name of isTrusted ? GOAL_KEYS : []) if (storage?.[name] !== undefined) writeStorage(name, storage[name])
    open(url)
  },
  async downloadFile({ url = '' }, { isTrusted }) {
    if (!isTrusted) return
    const { statusCode, tempFilePath } = await download({ url: completeServerUrl(url)?.href ?? url })
    if (statusCode === 200) await openDocument(tempFilePath)
  },
}

const isMessage = (value: unknown): value is WebPageMessage => isRecord(value) && typeof value.action === 'string'

/** Shows the web page that is in the session, and does what it asks of the app. */
export function useHostedPage(more: Actions = {}) {
  const { isOnTop, open, replace, back, route } = usePage()
  const start = { web: session.vuex_webs }
  // The web page's address may hold a token and form data, so only this page stores it, and not the session.
  const { web } = signedIn() ? usePrivateDraft(start) : useDraft(start)
  setSession('vuex_webs', { ...web, path: undefined })
  const isTrusted = isTrustedAddress(web.path ?? '')
  /** The web page's address with the user's token, also if they sign in while it is open. */
  const address = ref(web.path)
  watchEffect(() => {
    if (isTrusted && signedIn()) address.value = replaceToken(session.vuex_token, web.path)
  })
  const leadingBy =
    (navigate: PageNavigation['open']): PageNavigation['open'] =>
    (url, ...more) => {
      const target = resolveTarget(url, route.path)?.route
      if (!isTrusted && target && actsWhenOpened(target)) return undefined
      // Our own web pages may open another web page, also over the whole screen. Foreign ones may not.
      if (isTrusted && target && HOST_PAGES.includes(target.path)) setSession('vuex_webs', web)
      return navigate(url, ...more)
    }
  const host: Host = { isTrusted, open: leadingBy(open), replace: leadingBy(replace), back }
  // The actions by name. While one runs, and for at least 500 ms, the web page can't start the same one again: it can't
  // know that the app is busy.
  const known = new Map(
    Object.entries({ ...actions, ...more }).map(([name, act]) => [
      name,
      oneAtATime((message: WebPageMessage) => act(message, host), 500),
    ]),
  )

  /**
   * Carries out a message from the web page, or the first one of a list. While another page is on top, messages are
   * ignored.
   */
  function onMessage(list: unknown) {
    const [message] = [list].flat()
    if (isMessage(message) && isOnTop()) void known.get(message.action)?.(message)
  }
  return { web, address, isTrusted, onMessage }
}
