import { open, readRecord } from '@/platform/pages'
import { config, endpointConfig } from './config'
import { session, setSession, type WebPage } from './session'

/** What a web page of the servers learns from its address. */
export interface WebPageData {
  /** What the page is about. */
  id?: string | number
  /** Who asks; only our own servers are told. */
  token?: string
  /** Main server, with a "/" at its end. */
  baseUrl: string
  from: string
}

const readAddress = (address: string, base?: string) => {
  try {
    return new URL(address, base)
  } catch {
    return undefined
  }
}
const mainServer = endpointConfig.app_url || location.origin

/** What the servers name without a host lies on the main one, wherever the app itself has come from. */
export const addressOnServers = (address: string) => readAddress(address, mainServer)

const originOf = (address: string) => addressOnServers(address)?.origin ?? ''

const ourOrigins = new Set([endpointConfig.app_url, ...config.webPages].map(originOf))

/** Such a page may know the session, take payments and hand out files. */
export const isOurs = (address: string) => ourOrigins.has(originOf(address))

/** How the bar calls a page that a link names: a foreign one goes by its server, whatever it says of itself. */
export function barTitle(address = '', title = '') {
  const foreign = isOurs(address) ? undefined : readAddress(address)
  return foreign ? foreign.host : title
}

/** Opens a web page inside the app. */
export function showWebPage(page: Partial<WebPage>) {
  setSession('vuex_webs', page)
  return open('/pages/webview/webview')
}

/** The address of a web page about something: an activity, an event, a walk. */
export function addressAbout(id: string | number | undefined, page: string, more: object = {}) {
  const data: WebPageData = {
    id,
    token: isOurs(page) ? session.vuex_token : undefined,
    baseUrl: `${mainServer}/`,
    from: 'APP',
    ...more,
  }
  return `${page}?data=${inAddress(JSON.stringify(data))}&timestamp=${Date.now()}`
}

/** Signs that would end the record early, written as JSON may write them too. */
const inAddress = (json: string) => json.replace(/[&#%+]/g, sign => `\\u00${sign.charCodeAt(0).toString(16)}`)

const DATA = /(data=)(\S*)(?=&timestamp)/

/** What the address says; addresses that carry it encoded, or none, tell the app nothing. */
export function readWebPageData(path = ''): Partial<WebPageData> | undefined {
  const text = DATA.exec(path)?.[2]
  return text?.startsWith('{') ? readRecord(text) : undefined
}

/** The same address for another session; one that tells of none stays as it is. */
export const addressFor = (token: string | undefined, path = '') =>
  path
    .replace(DATA, (all, name: string, text: string) => {
      const data = readRecord<Partial<WebPageData>>(text)
      if (data?.token === undefined) return all
      const record = JSON.stringify({ ...data, token })
      return name + (text.startsWith('{') ? inAddress(record) : encodeURIComponent(record))
    })
    .replace(/([?&])token=[^&#]*&?/g, token === undefined ? '$1' : `$1token=${token}&`)

/** The page as others may see it: whoever opens it is not taken for the one who passed it on. */
export const withoutToken = (page: Partial<WebPage>): Partial<WebPage> => ({
  ...page,
  path: page.path && addressFor(undefined, page.path),
})

/** Opens a page that somebody else passed on. One of our own servers learns anew who asks, and where to answer. */
export function showSharedPage(record?: string) {
  const { path, title, cover } = readRecord<Partial<WebPage>>(record) ?? {}
  if (typeof path !== 'string') return
  const { id, token, baseUrl, ...more } = readWebPageData(path) ?? {}
  showWebPage({
    title: barTitle(path, title),
    cover,
    path: id === undefined ? path : addressAbout(id, path.split('?data=')[0], more),
  })
}
