import { computed, markRaw, shallowReactive, type Component } from 'vue'
import { startWhole } from '../installer'
import {
  addressOf,
  findRoute,
  resolveTarget,
  toQuery,
  type PageStyle,
  type Query,
  type Route,
  type Values,
} from './route'
import { createWindow, type PageWindow } from './window'
import { createChannel, type Channel } from './channel'

/** The ways on from a page. They lead nowhere once it is no longer on top: whoever has moved on is not moved again. */
export interface Ways {
  isOnTop(): boolean
  /** `handed` goes with the page and stands in no address: what it is to save or send, and what is secret. */
  open(target: string, query?: Values, handed?: Values): Page | undefined
  replace(target: string, query?: Values, handed?: Values): Page | undefined
  back(pages?: number): void
  /** To what may lie below already, such as the order that was paid; where it doesn't, it replaces this page. */
  backTo(target: string, query?: Values, handed?: Values): Page | undefined
  switchTab(target: string): Page | undefined
  relaunch(target: string, query?: Values, handed?: Values): Page | undefined
  restartBelow(tab: string, above: Page[]): Page | undefined
}

/** A page that is open, from its opening to its closing. */
export interface Page extends Ways {
  readonly id: number
  readonly route: Route
  /** What its address says. */
  readonly query: Query
  /** What the page that opened it has handed over: no link can say it. */
  readonly handed: Query
  /** What it must still know after a reload, such as that it has sent something. */
  readonly kept: Record<string, unknown>
  /** The way between this page and the one that opened it. */
  readonly opener: Channel
  readonly window: PageWindow
  readonly subWindows: ReadonlyMap<string, PageWindow>
  /** What the page changed of its style. */
  readonly style: PageStyle
  component?: Component
  /** Why it can't be shown. */
  failed?: string
  /** A script of it came by half. */
  isHalf?: boolean
  refreshing?: boolean
}

export interface PageSource {
  /** The component of a page or sub-window. */
  load(path: string): Promise<Component>
}

let source: PageSource
let lastId = 0
let openedAt = 0

/** `tabs` live until the stack restarts; `stack` is what lies one on the other, the first below. */
const open_ = shallowReactive({ tabs: [] as Page[], stack: [] as Page[] })

/** Every page that lives, in the order of opening, so that none ever moves in the document. */
export const livePages = computed(() => [...new Set([...open_.tabs, ...open_.stack])].sort((a, b) => a.id - b.id))
export const pageStack = computed<readonly Page[]>(() => open_.stack)
export const topPage = () => open_.stack.at(-1)

/** From here on pages are seen: the one on top, and what shows through it. */
export const firstSeen = (pages: readonly Page[]) =>
  Math.max(
    0,
    pages.findLastIndex(({ style }) => style.background !== 'transparent'),
  )

export function usePageSource(pageSource: PageSource) {
  source = pageSource
}

/** Opens a page on top. Answers nothing when the target names no page that can lie there. */
export function open(target: string, query?: Values, handed?: Values): Page | undefined {
  const page = create(target, query, handed, route => !route.tab)
  const top = topPage()
  if (!page || !top) return page && restart([page])
  if (isSecondTap(page, top)) return top
  openedAt = Date.now()
  change([...open_.stack, page])
  return page
}

/** Fetches what a page is made of, so that it opens at once when it is wanted. Answers whether all of it has come. */
export async function preload(target: string) {
  const route = resolveTarget(target, topPage()?.route.path)?.route
  if (!route) return false
  const subWindows = route.style.subWindows?.map(({ path }) => path) ?? []
  const files = await Promise.allSettled([route.file ?? route.path, ...subWindows].map(path => source.load(path)))
  return files.every(({ status }) => status === 'fulfilled')
}

/** Opens a page in place of the one on top. */
export function replace(target: string, query?: Values, handed?: Values): Page | undefined {
  const page = create(target, query, handed, route => !route.tab)
  if (page) change([...open_.stack.slice(0, -1), page])
  return page
}

/** Shows a tab page, as it was left, and closes every page that is none. */
export function switchTab(target: string): Page | undefined {
  const found = resolveTarget(target, topPage()?.route.path)
  const living = open_.tabs.find(tab => tab.route === found?.route)
  const page = living ?? create(target, undefined, undefined, route => !!route.tab)
  if (page) change([page])
  return page
}

/** Closes every page; the given one alone remains. */
export function relaunch(target: string, query?: Values, handed?: Values): Page | undefined {
  const page = create(target, query, handed)
  return page && restart([page])
}

/** Closes every page but the given ones, which stay as they are above a tab page that begins anew. */
export function restartBelow(tab: string, above: Page[]) {
  const page = create(tab)
  return page && restart([page, ...above])
}

/** Goes back a number of pages, never past the first. */
export function back(pages = 1) {
  if (open_.stack.length > 1) change(open_.stack.slice(0, Math.max(1, open_.stack.length - pages)))
}

/** Two addresses of one page may differ in what only one of them says, such as the tab to begin with. */
const agree = (one: Query, other: Query) =>
  Object.keys(one).every(name => other[name] === undefined || other[name] === one[name])

/** Goes back to a page that lies below, or opens it in place of the one on top. */
export function backTo(target: string, query?: Values, handed?: Values): Page | undefined {
  const found = resolveTarget(target, topPage()?.route.path)
  const wanted = { ...found?.query, ...toQuery(query) }
  const below = open_.stack.slice(0, -1).findLastIndex(page => page.route === found?.route && agree(wanted, page.query))
  if (below < 0) return replace(target, query, handed)
  back(open_.stack.length - 1 - below)
  return topPage()
}

export interface SavedPage {
  path: string
  query: Query
  handed: Query
  told: [string, unknown][]
  kept?: Record<string, unknown>
}

export const openPages = (): SavedPage[] =>
  open_.stack.map(({ route, query, handed, opener, kept }) => ({
    path: route.path,
    query,
    ...(route.secret ? { handed: {}, told: [] } : { handed, told: opener.told, kept }),
  }))

/** Brings back the pages of before a reload; those below load when somebody returns to them. */
export function restorePages(saved: SavedPage[]) {
  const firstSecret = saved.findIndex(({ path }) => findRoute(path)?.secret)
  const pages = saved.slice(0, firstSecret < 0 ? undefined : firstSecret).flatMap(page => {
    const route = findRoute(page.path)
    return route ? [build(route, page.query, page.handed, page.told, page.kept)] : []
  })
  if (!pages.length) return false
  restart(pages)
  return true
}

function create(target: string, query?: Values, handed?: Values, fits: (route: Route) => boolean = () => true) {
  const found = resolveTarget(target, topPage()?.route.path)
  if (!found || !fits(found.route)) {
    console.warn(`No page to open at ${target}`)
    return undefined
  }
  return build(found.route, { ...found.query, ...toQuery(query) }, toQuery(handed))
}

function build(route: Route, query: Query, handed: Query, told: [string, unknown][] = [], kept = {}): Page {
  const page: Page = shallowReactive<Page>({
    id: ++lastId,
    route,
    query,
    handed,
    kept,
    opener: createChannel(told),
    window: createWindow(query),
    subWindows: new Map(route.style.subWindows?.map(row => [row.id, createWindow(query, row)])),
    style: shallowReactive({ ...route.style }),
    ...waysOf(() => page),
  })
  return page
}

/** The page that has itself led to where somebody is now; nothing where they went there on their own. */
let leader: Page | undefined

function waysOf(self: () => Page): Ways {
  const isOnTop = () => self() === topPage()
  const lead =
    <Values extends unknown[], Result>(go: (...to: Values) => Result) =>
    (...to: Values) => {
      if (!isOnTop()) return undefined
      const page = go(...to)
      leader = self()
      return page
    }
  return {
    isOnTop,
    open: lead(open),
    replace: lead(replace),
    back: lead(back),
    backTo: lead(backTo),
    switchTab: lead(switchTab),
    relaunch: lead(relaunch),
    restartBelow: lead(restartBelow),
  }
}

/** Somebody has gone elsewhere, and wasn't led there by this page. */
export const isLeft = (page: Page) => page !== topPage() && page !== leader

let renewal: ReturnType<typeof setTimeout> | undefined

/** For what has ended after its page was left: the page on top may still show what was before. */
export function renewTop() {
  clearTimeout(renewal)
  renewal = setTimeout(() => topPage()?.window.run('renew'))
}

function restart(stack: Page[]) {
  const closing = livePages.value
  open_.tabs = []
  change(stack, closing)
  return stack.at(-1)
}

/** The one place where pages come, go, hide and show. */
function change(stack: Page[], closing = open_.stack.filter(page => !page.route.tab)) {
  const before = topPage()
  const gone = closing.filter(page => !stack.includes(page))
  const top = stack.at(-1)
  if (before && before !== top && !gone.includes(before)) before.window.hide()
  for (const page of gone.reverse()) close(page)
  open_.tabs = [...new Set([...open_.tabs, ...stack.filter(page => page.route.tab)])]
  open_.stack = stack
  leader = undefined
  if (!top || top === before) return
  // One that is covered at once loads when somebody returns to it.
  queueMicrotask(() => {
    if (top !== topPage()) return
    for (const page of stack.slice(firstSeen(stack))) if (!page.component) void fetchPage(page)
  })
  top.window.show()
}

function close(page: Page) {
  page.window.close()
  for (const sub of page.subWindows.values()) sub.close()
}

async function fetchPage(page: Page) {
  page.failed = undefined
  try {
    const windows = [...page.subWindows.values()].map(async sub => {
      sub.component = markRaw(await source.load(sub.path))
    })
    const [component] = await Promise.all([source.load(page.route.file ?? page.route.path), ...windows])
    page.component = markRaw(component)
  } catch (failure) {
    failPage(page)
    page.isHalf = failure instanceof SyntaxError
  }
}

export function failPage(page: Page, reason = '请检查网络后再试') {
  page.component = undefined
  page.failed = reason
}

export const retryPage = (page: Page) => (page.isHalf ? startWhole() : fetchPage(page))

/** Refreshes the page on top as if it had been pulled down. */
export async function startPullDown(page = topPage()) {
  if (!page || page.refreshing) return
  page.refreshing = true
  try {
    await Promise.all(page.window.run('pullDown'))
  } finally {
    page.refreshing = false
  }
}

/** Two taps on one entry open one page. */
const isSecondTap = (page: Page, top: Page) =>
  Date.now() - openedAt < 600 && addressOf(page.route, page.query) === addressOf(top.route, top.query)
