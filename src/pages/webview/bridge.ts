import { globalData } from '@/core/app'
import { session } from '@/core/session'
import { isRecord } from '@/core/records'
import { isOurs } from '@/core/web-page'
import { openDocument } from '@/platform/documents'
import { download } from '@/platform/http'
import { back, open, replace, topPage, useDraft, usePage } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'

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
/** What it does; some only for a page of our own servers. */
export type Actions = Record<string, (message: WebPageMessage, isTrusted: boolean) => unknown>

const GOALS = ['modelGoalTime', 'modelGoalNum']

const actions: Actions = {
  navigateTo: ({ url = '' }) => open(url),
  redirectTo: ({ url = '' }) => replace(url),
  navigateBack({ data }) {
    if (data?.url) globalData.navigateBackData[String(data.url)] = data
    back()
  },
  toSport({ storage, url = '' }) {
    for (const name of GOALS) if (storage?.[name] !== undefined) writeStorage(name, storage[name])
    open(url)
  },
  async downloadFile({ url = '' }, isTrusted) {
    if (!isTrusted) return
    const { statusCode, tempFilePath } = await download({ url })
    if (statusCode === 200) await openDocument(tempFilePath)
  },
}

const isMessage = (value: unknown): value is WebPageMessage => isRecord(value) && typeof value.action === 'string'

/** Hosts the web page that was to be shown, and does what it asks of the app. */
export function useHostedPage(more: Actions = {}) {
  const page = usePage()
  const { web } = useDraft({ web: session.vuex_webs })
  const isTrusted = isOurs(web.path ?? '')
  const known = new Map(Object.entries({ ...actions, ...more }))

  /** Pages send lists, of which the first message counts. One that is covered is not heard. */
  function onMessage(list: unknown) {
    const [message] = [list].flat()
    if (isMessage(message) && page === topPage()) known.get(message.action)?.(message, isTrusted)
  }
  return { web, isTrusted, onMessage }
}
