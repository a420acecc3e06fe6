import type { CSSProperties } from 'vue'

/** One row of the route table. */
export interface Route {
  /** Folder path of the page without a leading "/": `pages/my/medal`. */
  path: string
  /** Whether the tab bar leads to this page. */
  tab?: true
  /** Whether the page uses the camera, a map or sensors, so that a native app would draw it natively. */
  native?: true
  /** Path of the page's component, if several routes share one. */
  file?: string
  /** What the page is handed, and what users type there, is never stored. A reload leads to the page below. */
  secret?: true
  /**
   * Why the user must not be interrupted on this page:
   * - `unsaved`: it records or saves something as soon as it opens, which would be lost if the page closed.
   * - `stored`: it does the same, but what it records is stored meanwhile.
   * - `live`: the user is running or being filmed.
   * - `duty`: the user is working or racing, and is asked nothing that can wait.
   */
  occupied?: 'unsaved' | 'stored' | 'live' | 'duty'
  style: PageStyle
}

/** Whether a page records or saves something as soon as it opens. */
export const actsWhenOpened = ({ occupied }: Route) => occupied === 'unsaved' || occupied === 'stored'

/** How a page looks and behaves. Missing fields mean the same as on a plain page. */
export interface PageStyle {
  /** Title in the platform's bar. */
  title?: string
  /** What screen readers call a page without a heading. */
  label?: string
  /** The page draws its own bar, or none: the platform draws nothing. */
  ownBar?: true
  barColor?: string
  titleColor?: 'white' | 'black'
  /** The platform's bar floats over the page. */
  floatingBar?: true
  barButtons?: BarButton[]
  background?: string
  pullDown?: true
  /** Distance to the end of the page, in px, at which more content is loaded. */
  reachBottom?: number
  scroll?: false
  scrollBar?: false
  bounce?: false
  swipeBack?: false
  keyboard?: 'resize'
  fadeIn?: true
  subWindows?: SubWindowRow[]
}

export interface BarButton {
  text?: string
  icon?: 'share' | 'more'
  color?: string
  size?: string
}

export interface SubWindowRow {
  id: string
  /** Path of the sub-window's component. It looks like the path of a page, but isn't in the route table. */
  path: string
  /** Whether the sub-window is hidden until its page shows it. */
  popup?: true
  style: CSSProperties
}

export type Query = { readonly [key: string]: string | undefined }
export type Values = Record<string, unknown>

let routeByPath = new Map<string, Route>()

export function setRoutes(routes: readonly Route[]) {
  routeByPath = new Map(routes.map(route => [route.path, route]))
}

export const findRoute = (path: string) => routeByPath.get(path.replace(/^\//, ''))

/** Finds the route of a target. A relative one, which begins with a dot, is resolved against the page `from`. */
export function resolveTarget(target: string, from = ''): { route: Route; query: Query } | undefined {
  const [path, search = ''] = split(target, '?')
  const folder = path.startsWith('/') ? [] : from.split('/').slice(0, -1)
  for (const step of path.split('/')) {
    if (step === '..') folder.pop()
    else if (step && step !== '.') folder.push(step)
  }
  const route = findRoute(folder.join('/'))
  return route && { route, query: readQuery(search) }
}

export function readQuery(search: string): Query {
  const pairs = search
    .split('&')
    .filter(Boolean)
    .map(pair => split(pair, '='))
  return Object.fromEntries(pairs.map(([key, value = '']) => [decode(key), decode(value)]))
}

/** Converts values to text for a page's address. Missing values are left out. */
export function toQuery(values: Values = {}): Query {
  return Object.fromEntries(
    Object.entries(values)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => [key, typeof value === 'object' ? JSON.stringify(value) : String(value)]),
  )
}

export function pageAddress(route: Route, query: Query) {
  const pairs = Object.entries(query).map(
    ([key, value = '']) => `${encodeURIComponent(key)}=${encodeURIComponent(value)}`,
  )
  return `/${route.path}${pairs.length ? '?' + pairs.join('&') : ''}`
}

/** Reads a record from a page's address. Its text may be URL-encoded, even more than once. */
export function readRecord<T extends object>(text: string | undefined): T | undefined {
  for (let rest = text ?? ''; ;) {
    try {
      const value: unknown = JSON.parse(rest)
      return typeof value === 'object' && value ? (value as T) : undefined
    } catch {
      const decoded = decode(rest)
      if (decoded === rest) return undefined
      rest = decoded
    }
  }
}

function split(text: string, mark: string): [string, string?] {
  const at = text.indexOf(mark)
  return at < 0 ? [text] : [text.slice(0, at), text.slice(at + 1)]
}

/** Decodes URL-encoded text. Text with a lone "%" isn't encoded, and stays as it is. */
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
