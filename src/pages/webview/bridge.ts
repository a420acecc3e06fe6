import { ref, watchEffect } from 'vue'
import { globalData } from '@/core/app'
import { actsByItself } from '@/core/entrance'
import { usePrivateDraft } from '@/core/private-draft'
import { isRecord } from '@/core/records'
import { session, setSession, signedIn } from '@/core/session'
import { addressFor, addressOnServers, isOurs } from '@/core/web-page'
import { openDocument } from '@/platform/documents'
import { download } from '@/platform/http'
import { resolveTarget, useDraft, usePage, type Ways } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import { oneAtATime } from '@/ui/actions/guards'

/** What a hosted page asks of the app. */
export interface WebPageMessage {
  action: string
  /** A page of the app, or a file. */
  url?: string
  /** For the page below, or the order to be paid. */
  data?: Record<string, unknown>
  storage?: Record<string, unknown> | null
  /** What is shared of the page. */
  parmar?: { summary: string; imageUrl: string }
  obj?: string
}

interface Host extends Pick<Ways, 'open' | 'replace' | 'back'> {
  /** The page comes from our own servers. Any other may go back and open what only shows something. */
  isTrusted: boolean
}
export type Actions = Record<string, (message: WebPageMessage, host: Host) => unknown>

/** The pages that show a web page, each in its way. */
const HOSTS = ['pages/webview/webview', 'pages/webview/noHealdWebview']

const GOALS = ['modelGoalTime', 'modelGoalNum']

const actions: Actions = {
  navigateTo: ({ url = '' }, { open }) => open(url),
  redirectTo: ({ url = '' }, { replace }) => replace(url),
  navigateBack({ data }, { back, isTrusted }) {
    if (isTrusted && data?.url) globalData.navigateBackData[String(data.url)] = data
    back()
  },
  toSport({ storage, url = '' }, { open, isTrusted }) {
    for (const name of isTrusted ? GOALS : []) if (storage?.[name] !== undefined) writeStorage(name, storage[name])
    open(url)
  },
  async downloadFile({ url = '' }, { isTrusted }) {
    if (!isTrusted) return
    const { statusCode, tempFilePath } = await download({ url: addressOnServers(url)?.href ?? url })
    if (statusCode === 200) await openDocument(tempFilePath)
  },
}

const isMessage = (value: unknown): value is WebPageMessage => isRecord(value) && typeof value.action === 'string'

/** Hosts the web page that was to be shown, and does what it asks of the app. */
export function useHostedPage(more: Actions = {}) {
  const { isOnTop, open, replace, back, route } = usePage()
  const start = { web: session.vuex_webs }
  // The web page's address may say who asks, and what they filled in: of that nothing stays but on this page.
  const { web } = signedIn() ? usePrivateDraft(start) : useDraft(start)
  setSession('vuex_webs', { ...web, path: undefined })
  const isTrusted = isOurs(web.path ?? '')
  /** Whoever signs in on the way is known there when they come back. */
  const address = ref(web.path)
  watchEffect(() => {
    if (isTrusted && signedIn()) address.value = addressFor(session.vuex_token, web.path)
  })
  const leadingBy =
    (way: Ways['open']): Ways['open'] =>
    (url, ...more) => {
      const target = resolveTarget(url, route.path)?.route
      if (!isTrusted && target && actsByItself(target)) return undefined
      // Some of our web pages go on over the whole screen, which no foreign page may have.
      if (isTrusted && target && HOSTS.includes(target.path)) setSession('vuex_webs', web)
      return way(url, ...more)
    }
  const host: Host = { isTrusted, open: leadingBy(open), replace: leadingBy(replace), back }
  // A web page can't know that the app is at it already: two taps are one.
  const known = new Map(
    Object.entries({ ...actions, ...more }).map(([name, act]) => [
      name,
      oneAtATime((message: WebPageMessage) => act(message, host), 500),
    ]),
  )

  /** Pages send lists, of which the first message counts. One that is covered is not heard. */
  function onMessage(list: unknown) {
    const [message] = [list].flat()
    if (isMessage(message) && isOnTop()) void known.get(message.action)?.(message)
  }
  return { web, address, isTrusted, onMessage }
}
