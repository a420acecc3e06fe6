import type { CSSProperties } from 'vue'

/** One row of the route table. */
export interface Route {
  /** Folder path of the page without a leading "/": `pages/my/medal`. */
  path: string
  /** One of the pages that tab switching reaches. */
  tab?: true
  /** Drives the camera, a map or sensors; on a phone it is drawn natively. */
  native?: true
  /** Where its component lies, when several routes share one. */
  file?: string
  /** What it is handed and what is typed there stays in memory: after a reload the page below it is there. */
  secret?: true
  /**
   * Whoever is there is not interrupted:
   * - `unsaved`: the page records or saves something as soon as it opens, and that would be lost with it.
   * - `stored`: it does the same, and what it records is stored meanwhile.
   * - `live`: somebody runs or is filmed.
   * - `duty`: somebody works or races, and is asked for nothing that can wait.
   */
  occupied?: 'unsaved' | 'stored' | 'live' | 'duty'
  style: PageStyle
}

/** How a page opens. What a page leaves out is as a plain page has it. */
export interface PageStyle {
  /** Text of the platform's bar. */
  title?: string
  /** What readers call a page without a heading. */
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
  /** Distance to the end, in px, at which the page asks for more. */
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
  /** Where its component lies, written like a route; it is no route of the table. */
  path: string
  /** Hidden until its page shows it. */
  popup?: true
  style: CSSProperties
}

export type Query = { readonly [key: string]: string | undefined }
export type Values = Record<string, unknown>

let table = new Map<string, Route>()

export function useRoutes(routes: readonly Route[]) {
  table = new Map(routes.map(route => [route.path, route]))
}

export const findRoute = (path: string) => table.get(path.replace(/^\//, ''))

/** Finds the route that a target names, seen from the page that names it. */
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

/** Turns values into the texts that travel; a value that is missing does not travel. */
export function toQuery(values: Values = {}): Query {
  return Object.fromEntries(
    Object.entries(values)
      .filter(([, value]) => value !== undefined && value !== null)
      .map(([key, value]) => [key, typeof value === 'object' ? JSON.stringify(value) : String(value)]),
  )
}

export function addressOf(route: Route, query: Query) {
  const pairs = Object.entries(query).map(
    ([key, value = '']) => `${encodeURIComponent(key)}=${encodeURIComponent(value)}`,
  )
  return `/${route.path}${pairs.length ? '?' + pairs.join('&') : ''}`
}

/** Reads a record that travelled as text: as it is, encoded, or encoded once too often. */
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

/** A text with a lone "%" is no encoded text: it stays as it is. */
function decode(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
