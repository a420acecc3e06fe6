import { watch } from 'vue'
import { tabStorage } from '../site-data'
import { os } from '../system'
import { pageAddress, findRoute, readQuery, type Query } from './route'
import { guardBackKey, pressBack, extraHistoryEntries } from './back-key'
import { back, open, pageStack, restorePages, pagesToSave, switchTab, type SavedPage } from './stack'

const PAGES_KEY = 'page-stack'

/**
 * Browsers keep about fifty entries of the history and drop the oldest, so all pages above this number share one entry.
 * The back key uses up the shared entry, and the next tap adds it again if any of these pages are left.
 */
const MAX_HISTORY_DEPTH = 40

/** The position in the browser's history: 0 is the first page. */
let depth = 0
/** Whether the browser is going back in its history because the app has closed pages. */
let isGoingBack = false
let retryTimer: ReturnType<typeof setTimeout> | undefined
let goBackTimer: ReturnType<typeof setTimeout> | undefined

/** When the user last tapped. A press of the back key resets it, as the browser forgets the tap then. */
let tapTime = -Infinity
/** An iPhone also forgets a tap after this time. */
const TAP_LIFETIME_MS = os() === 'ios' ? 10_000 : Infinity

/**
 * Keeps the browser's address and history in step with the pages, one entry a page:
 * the phone's back gesture, a reload and a copied address work as people expect.
 */
export function syncHistoryWithPages() {
  depth = readDepth(history.state)
  watch(pageStack, guardBackKey)
  addEventListener('popstate', ({ state }: PopStateEvent) => {
    clearTimeout(retryTimer)
    clearTimeout(goBackTimer)
    const from = depth
    const last = pageStack.value.length - 1
    depth = state === null ? from + 1 : readDepth(state)
    if (isGoingBack) isGoingBack = false
    else if (state === null) openAddressed()
    else {
      tapTime = -Infinity
      if (depth === from - 1) pressBack()
      else if (depth < from && depth < last) back(last - depth)
    }
    adaptHistory()
  })
  // With a screen reader, a tap may cause only a click.
  for (const tap of ['pointerup', 'keydown', 'click']) addEventListener(tap, noteTap, true)
  // A tap in an embedded web page causes no event here, only the message that the web page may send then.
  addEventListener('message', () => (navigator.userActivation?.isActive ?? true) && noteTap())
  addEventListener('pagehide', savePages)
  // A phone that needs memory may close an app in the background without any further event.
  document.addEventListener('visibilitychange', savePages)
  watch([pageStack, extraHistoryEntries], () => adaptHistory(), { immediate: true })
}

function noteTap() {
  tapTime = performance.now()
  if (depth < wantedDepth()) adaptHistory()
}

/**
 * Reopens the pages from before a reload, unless the address now names another page. Returns whether they were
 * reopened.
 */
export function reopenPagesAfterReload() {
  const saved = readSaved()
  const top = saved.at(-1)
  return !!top && location.hash === hashOf(top.path, top.query) && restorePages(saved)
}

/** The page that the browser's address names, with its query. */
export function addressedPage(): { target: string; query: Query } | undefined {
  const [path = '', search = ''] = location.hash.slice(1).split(/\?(.*)/s)
  return path.length > 1 ? { target: path, query: readQuery(search) } : undefined
}

/** Opens the page in the address, after the user has followed a link or typed an address while the app was running. */
function openAddressed() {
  const { target = '', query } = addressedPage() ?? {}
  if (findRoute(target)?.tab) switchTab(target)
  else open(target, query)
}

const wantedDepth = () => Math.min(pageStack.value.length - 1, MAX_HISTORY_DEPTH) + extraHistoryEntries.value

/**
 * Adapts the browser's history to the open pages. New entries are only added after a tap: the back key skips entries
 * that were added without one, and would leave the app.
 */
function adaptHistory() {
  const pages = pageStack.value
  if (isGoingBack || !pages.length) return
  savePages()
  const isTapped = performance.now() - tapTime < TAP_LIFETIME_MS
  const last = pages.length - 1
  const note = (at: number) => {
    const { route, query } = pages[at < Math.min(last, MAX_HISTORY_DEPTH) ? at : last]
    return [{ depth }, '', hashOf(route.path, query)] as const
  }
  // The address is also updated if the browser is about to go back: this takes a moment, in which the user may reload
  // the app.
  const [state, title, address] = note(isTapped ? depth : last)
  const isUpToDate = location.hash === address && (history.state as typeof state | null)?.depth === depth
  if (!isUpToDate) history.replaceState(state, title, address)
  if (depth > wantedDepth()) {
    isGoingBack = true
    goBack(depth - wantedDepth())
    goBackTimer = setTimeout(acceptEntry, GO_BACK_TIMEOUT_MS)
    return
  }
  if (!isTapped) return
  while (depth < wantedDepth()) {
    depth++
    history.pushState(...note(depth))
  }
}

const GO_BACK_TIMEOUT_MS = 3000

/**
 * Runs if the browser hasn't gone back, because it no longer has the wanted entry. Uses the present entry instead:
 * otherwise, the back key would stop working.
 */
function acceptEntry() {
  clearTimeout(retryTimer)
  isGoingBack = false
  depth = wantedDepth()
  adaptHistory()
}

/**
 * Goes back in the browser's history. A web page inside one of our pages adds entries of its own, which `history.go`
 * would count, too.
 */
function goBack(steps: number, isOverWebPage = !!document.querySelector('iframe')) {
  const { navigation } = window as Partial<Window>
  const entry = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - steps]
  if (entry) {
    navigation!.traverseTo(entry.key).finished?.catch(() => (isGoingBack = false))
    return
  }
  history.go(-steps)
  // Going back within an embedded web page causes no event. So if none has come after a while, the browser goes back
  // once more.
  if (isOverWebPage) retryTimer = setTimeout(goBack, 500, 1, true)
}

/**
 * A page's part of the browser's address. Leaves out very long values, such as a whole track: copied links lack them,
 * but after a reload they are restored.
 */
function hashOf(path: string, query: Query) {
  const short = Object.entries(query).filter(([, value = '']) => value.length <= 2000)
  return '#' + pageAddress({ path, style: {} }, Object.fromEntries(short))
}

const readDepth = (state: unknown) =>
  typeof state === 'object' && state && 'depth' in state && typeof state.depth === 'number' ? state.depth : 0

let saveTimer: ReturnType<typeof setTimeout> | undefined

/** Saves the open pages within two seconds, so that what the user types survives even a crash. */
export function savePagesSoon() {
  saveTimer ??= setTimeout(savePages, 2000)
}

export function savePages() {
  clearTimeout(saveTimer)
  saveTimer = undefined
  try {
    tabStorage.setItem(PAGES_KEY, JSON.stringify(pagesToSave()))
  } catch {
    tabStorage.removeItem(PAGES_KEY)
  }
}

function readSaved(): SavedPage[] {
  try {
    const saved: unknown = JSON.parse(tabStorage.getItem(PAGES_KEY) ?? '[]')
    return Array.isArray(saved) && saved.every(isSavedPage) ? saved : []
  } catch {
    return []
  }
}

/** Whether a saved page is complete. An older version of the app may have saved it in a different form. */
const isSavedPage = (value: unknown): value is SavedPage =>
  typeof value === 'object' && !!value && ['path', 'query', 'handed', 'told'].every(name => name in value)
