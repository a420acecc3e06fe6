import { open, readRecord } from '@/platform/pages'
import { config, endpointConfig } from '../config'
import { session, setSession, type WebPage } from '../session/session'

/** Data that the app passes to a web page of the servers in its URL. */
export interface WebPageData {
  /** Id of the record that the page shows, such as an event. */
  id?: string | number
  /** The user's token. Only our own servers get it. */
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

/**
 * Completes an address from the servers. An address without a host is on the main server, wherever the app was loaded
 * from.
 */
export const completeServerUrl = (address: string) => readAddress(address, mainServer)

const originOf = (address: string) => completeServerUrl(address)?.origin ?? ''

const ourOrigins = new Set([endpointConfig.app_url, ...config.webPages].map(originOf))

/**
 * Whether a page is on our own servers, or on others that are trusted like them. It may then use the session, take
 * payments and make the app open files.
 */
export const isTrustedAddress = (address: string) => ourOrigins.has(originOf(address))

/**
 * Title of the bar over a linked page. For a foreign page it is the name of its server, whatever title the link has.
 */
export function barTitle(address = '', title = '') {
  const foreign = isTrustedAddress(address) ? undefined : readAddress(address)
  return foreign ? foreign.host : title
}

/** Opens a web page inside the app. */
export function showWebPage(page: Partial<WebPage>) {
  setSession('vuex_webs', page)
  return open('/pages/webview/webview')
}

/** Returns the URL of a web page about one record, such as an activity, an event or a walk. */
export function webPageUrl(id: string | number | undefined, page: string, more: object = {}) {
  const data: WebPageData = {
    id,
    token: isTrustedAddress(page) ? session.vuex_token : undefined,
    baseUrl: `${mainServer}/`,
    from: 'APP',
    ...more,
  }
  return `${page}?data=${escapeForAddress(JSON.stringify(data))}&timestamp=${Date.now()}`
}

/** Escapes characters that would end the JSON early inside a URL. `JSON.parse` reads them again. */
const escapeForAddress = (json: string) => json.replace(/[&#%+]/g, sign => `\\u00${sign.charCodeAt(0).toString(16)}`)

const DATA_PATTERN = /(data=)(\S*)(?=&timestamp)/

/**
 * Returns the data that `webPageUrl` has put into an address as plain JSON. For any other data, such as URL-encoded
 * JSON, returns undefined.
 */
export function readWebPageData(path = ''): Partial<WebPageData> | undefined {
  const text = DATA_PATTERN.exec(path)?.[2]
  return text?.startsWith('{') ? readRecord(text) : undefined
}

/**
 * Puts another token into an address, or removes the token if none is given. An address without a token stays as it is.
 */
export const replaceToken = (token: string | undefined, path = '') =>
  path
    .replace(DATA_PATTERN, (all, name: string, text: string) => {
      const data = readRecord<Partial<WebPageData>>(text)
      if (data?.token === undefined) return all
      const record = JSON.stringify({ ...data, token })
      return name + (text.startsWith('{') ? escapeForAddress(record) : encodeURIComponent(record))
    })
    .replace(/([?&])token=[^&#]*&?/g, token === undefined ? '$1' : `$1token=${token}&`)

/** Removes the user's token from a page that they share: whoever opens it must not act in their name. */
export const withoutToken = (page: Partial<WebPage>): Partial<WebPage> => ({
  ...page,
  path: page.path && replaceToken(undefined, page.path),
})

/**
 * Opens a page that another user has shared. Pages on our own servers get the present user's token and the main
 * server's address, not those that were shared.
 */
export function showSharedPage(record?: string) {
  const { path, title, cover } = readRecord<Partial<WebPage>>(record) ?? {}
  if (typeof path !== 'string') return
  const { id, token, baseUrl, ...more } = readWebPageData(path) ?? {}
  showWebPage({
    title: barTitle(path, title),
    cover,
    path: id === undefined ? path : webPageUrl(id, path.split('?data=')[0], more),
  })
}
