import { computed, markRaw, shallowReactive, type Component } from 'vue'
import { restartWithFreshFiles } from '../installer'
import {
  actsWhenOpened,
  pageAddress,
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

/** Navigation from a page. Does nothing once the page is no longer on top, as the user has moved on by then. */
export interface PageNavigation {
  isOnTop(): boolean
  /** `handed` is passed to the page, but not in its address: what the page is to save or send, and what is secret. */
  open(target: string, query?: Values, handed?: Values): Page | undefined
  replace(target: string, query?: Values, handed?: Values): Page | undefined
  back(pages?: number): void
  /**
   * Goes back to a page that is open below, such as the page of the paid order. If it isn't open, it opens in place of
   * this page.
   */
  backTo(target: string, query?: Values, handed?: Values): Page | undefined
  switchTab(target: string): Page | undefined
  relaunch(target: string, query?: Values, handed?: Values): Page | undefined
  reopenTabBelow(tab: string, above: Page[]): Page | undefined
}

/** An open page. */
export interface Page extends PageNavigation {
  readonly id: number
  readonly route: Route
  /** The values in the page's address. */
  readonly query: Query
  /** Values passed by the page that opened this one. A link can't set them. */
  readonly handed: Query
  /** What the page must still know after a reload, such as what the user has typed. */
  readonly kept: Record<string, unknown>
  /** Connects this page with the one that opened it. */
  readonly opener: Channel
  readonly window: PageWindow
  readonly subWindows: ReadonlyMap<string, PageWindow>
  /** The style of its route, with the page's own changes. */
  readonly style: PageStyle
  component?: Component
  /** Why the page can't be shown. */
  failed?: string
  /** Whether one of the page's scripts has arrived incomplete. */
  isHalf?: boolean
  refreshing?: boolean
}

export interface PageSource {
  /** The component of a page or sub-window. */
  load(path: string): Promise<Component>
}

let source: PageSource
let lastId = 0
let lastOpenedAt = 0

/**
 * `tabs`: the opened tab pages, which stay in memory until `restart` closes them. `stack`: the pages that lie on each
 * other, the lowest first.
 */
const state = shallowReactive({ tabs: [] as Page[], stack: [] as Page[] })

/** All pages in memory, in the order of opening, so that no page ever moves within the document. */
export const livePages = computed(() => [...new Set([...state.tabs, ...state.stack])].sort((a, b) => a.id - b.id))
export const pageStack = computed<readonly Page[]>(() => state.stack)
export const topPage = () => state.stack.at(-1)

/** Index of the lowest visible page: the pages above it are transparent. */
export const lowestVisibleIndex = (pages: readonly Page[]) =>
  Math.max(
    0,
    pages.findLastIndex(({ style }) => style.background !== 'transparent'),
  )

export function setPageSource(pageSource: PageSource) {
  source = pageSource
}

/** Opens a page on top. Returns undefined if the target is no page, or a tab page. */
export function open(target: string, query?: Values, handed?: Values): Page | undefined {
  const page = create(target, query, handed, route => !route.tab)
  const top = topPage()
  if (!page || !top) return page && restart([page])
  if (isSecondTap(page, top)) return top
  lastOpenedAt = Date.now()
  change([...state.stack, page])
  return page
}

/** Loads a page's files in advance, so that it opens at once. Returns whether all of them have arrived. */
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
  if (page) change([...state.stack.slice(0, -1), page])
  return page
}

/** Shows a tab page as the user left it, and closes all pages that are no tab pages. */
export function switchTab(target: string): Page | undefined {
  const found = resolveTarget(target, topPage()?.route.path)
  const living = state.tabs.find(tab => tab.route === found?.route)
  const page = living ?? create(target, undefined, undefined, route => !!route.tab)
  if (page) change([page])
  return page
}

/** Closes all pages and opens the given one. */
export function relaunch(target: string, query?: Values, handed?: Values): Page | undefined {
  const page = create(target, query, handed)
  return page && restart([page])
}

/** Opens a tab page as new, with the pages `above` on top of it. Closes all other pages. */
export function reopenTabBelow(tab: string, above: Page[]) {
  const page = create(tab)
  return page && restart([page, ...above])
}

/** Goes back a number of pages, never past the first. */
export function back(pages = 1) {
  if (state.stack.length > 1) change(state.stack.slice(0, Math.max(1, state.stack.length - pages)))
}

/** Whether two queries mean the same page. Values that only one of them has don't count, such as a tab's number. */
const agree = (one: Query, other: Query) =>
  Object.keys(one).every(name => other[name] === undefined || other[name] === one[name])

/** Goes back to a page that lies below, or opens it in place of the one on top. */
export function backTo(target: string, query?: Values, handed?: Values): Page | undefined {
  const found = resolveTarget(target, topPage()?.route.path)
  const wanted = { ...found?.query, ...toQuery(query) }
  const below = state.stack.slice(0, -1).findLastIndex(page => page.route === found?.route && agree(wanted, page.query))
  if (below < 0) return replace(target, query, handed)
  back(state.stack.length - 1 - below)
  return topPage()
}

export interface SavedPage {
  path: string
  query: Query
  handed: Query
  told: [string, unknown][]
  kept?: Record<string, unknown>
}

export const pagesToSave = (): SavedPage[] =>
  state.stack.map(({ route, query, handed, opener, kept }) => ({
    path: route.path,
    query,
    ...(route.secret ? { handed: {}, told: [] } : { handed, told: opener.told, kept }),
  }))

/**
 * Reopens the pages from before a reload. Covered ones are loaded when the user returns to them, unless they record a
 * run.
 */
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
    ...navigationOf(() => page),
  })
  return page
}

/**
 * The page whose own code opened the page on top, or went back to it. Undefined if the user got there otherwise, as by
 * the back key.
 */
let leader: Page | undefined

function navigationOf(self: () => Page): PageNavigation {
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
    reopenTabBelow: lead(reopenTabBelow),
  }
}

/** Whether the user has left this page for another. False if this page itself opened the other, or went back to it. */
export const hasUserLeft = (page: Page) => page !== topPage() && page !== leader

let renewal: ReturnType<typeof setTimeout> | undefined

/**
 * Refreshes the page on top. Call this when an action ends after the user has left its page: the page on top may show
 * outdated data.
 */
export function refreshTopPage() {
  clearTimeout(renewal)
  renewal = setTimeout(() => topPage()?.window.run('renew'))
}

function restart(stack: Page[]) {
  const closing = livePages.value
  state.tabs = []
  change(stack, closing)
  return stack.at(-1)
}

/** Changes the open pages. Every page is opened, closed, shown and hidden here. */
function change(stack: Page[], closing = state.stack.filter(page => !page.route.tab)) {
  const before = topPage()
  const gone = closing.filter(page => !stack.includes(page))
  const top = stack.at(-1)
  if (before && before !== top && !gone.includes(before)) before.window.hide()
  for (const page of gone.reverse()) close(page)
  state.tabs = [...new Set([...state.tabs, ...stack.filter(page => page.route.tab)])]
  state.stack = stack
  leader = undefined
  if (!top || top === before) return
  // A page that is covered at once by another is loaded when the user returns to it, unless it records a run.
  queueMicrotask(() => {
    if (top !== topPage()) return
    const visible = stack.slice(lowestVisibleIndex(stack))
    const isNeeded = (page: Page) => visible.includes(page) || actsWhenOpened(page.route)
    for (const page of stack.filter(isNeeded)) if (!page.component) void fetchPage(page)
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

export const retryPage = (page: Page) => (page.isHalf ? restartWithFreshFiles() : fetchPage(page))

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

/** Whether a page is opened by the second of two quick taps on the same entry. It must not open twice. */
const isSecondTap = (page: Page, top: Page) =>
  Date.now() - lastOpenedAt < 600 && pageAddress(page.route, page.query) === pageAddress(top.route, top.query)
