import { watch } from 'vue'
import { tabStorage } from '../site-data'
import { addressOf, findRoute, readQuery, type Query } from './route'
import { guardBackKey, pressBack, spareSteps } from './back-key'
import { back, open, pageStack, restorePages, openPages, switchTab, type SavedPage } from './stack'

const KEY = 'page-stack'

/**
 * Browsers keep some fifty steps, and forget the first ones. Pages that lie deeper share the last step: each press of
 * the back key leaves it, and the next tap takes it anew.
 */
const STEPS = 40

/** Where the browser's history stands: 0 is the first page. */
let depth = 0
/** The browser is on its way back because the app closed pages. */
let returning = false
let retry: ReturnType<typeof setTimeout> | undefined
let patience: ReturnType<typeof setTimeout> | undefined

/**
 * Keeps the browser's address and history in step with the pages, one entry a page:
 * the phone's back gesture, a reload and a copied address work as people expect.
 */
export function followPages() {
  depth = readDepth(history.state)
  watch(pageStack, guardBackKey)
  addEventListener('popstate', ({ state }: PopStateEvent) => {
    clearTimeout(retry)
    clearTimeout(patience)
    const from = depth
    const last = pageStack.value.length - 1
    depth = state === null ? from + 1 : readDepth(state)
    if (returning) returning = false
    else if (state === null) openAddressed()
    else if (depth === from - 1) pressBack()
    else if (depth < from && depth < last) back(last - depth)
    follow()
  })
  for (const tap of ['pointerup', 'keydown']) addEventListener(tap, () => depth < wanted() && follow(true), true)
  addEventListener('pagehide', savePages)
  // A phone that runs out of room ends an app behind another without a word.
  document.addEventListener('visibilitychange', savePages)
  watch([pageStack, spareSteps], () => follow(), { immediate: true })
}

/** The pages of before the reload come back, unless the address now names something else. */
export function returnAfterReload() {
  const saved = readSaved()
  const top = saved.at(-1)
  return !!top && location.hash === hashOf(top.path, top.query) && restorePages(saved)
}

/** The page that the address names, with what it says. */
export function addressedPage(): { target: string; query: Query } | undefined {
  const [path = '', search = ''] = location.hash.slice(1).split(/\?(.*)/s)
  return path.length > 1 ? { target: path, query: readQuery(search) } : undefined
}

/** Somebody followed a link or typed an address while the app runs. */
function openAddressed() {
  const { target = '', query } = addressedPage() ?? {}
  if (findRoute(target)?.tab) switchTab(target)
  else open(target, query)
}

const wanted = () => Math.min(pageStack.value.length - 1, STEPS) + spareSteps.value

/** Keeps the history in step. New entries wait for a tap: browsers pass over the others, and leave the app. */
function follow(isTapped = navigator.userActivation?.isActive ?? true) {
  const pages = pageStack.value
  if (returning || !pages.length) return
  savePages()
  const last = pages.length - 1
  const note = (at: number) => {
    const { route, query } = pages[at < Math.min(last, STEPS) ? at : last]
    return [{ depth }, '', hashOf(route.path, query)] as const
  }
  // Also before a way back, which takes a moment: somebody may reload in it.
  history.replaceState(...note(isTapped ? depth : last))
  if (depth > wanted()) {
    returning = true
    goBack(depth - wanted())
    patience = setTimeout(stay, PATIENCE)
    return
  }
  if (!isTapped) return
  while (depth < wanted()) {
    depth++
    history.pushState(...note(depth))
  }
}

const PATIENCE = 3000

/** The browser has no such step any more: what it shows now counts as the right one, or the back key would be dead. */
function stay() {
  clearTimeout(retry)
  returning = false
  depth = wanted()
  follow()
}

/** A web page inside a page puts steps of its own into the history, which `history.go` would count. */
function goBack(steps: number, isOverWebPage = !!document.querySelector('iframe')) {
  const { navigation } = window as Partial<Window>
  const entry = navigation?.entries()[(navigation.currentEntry?.index ?? 0) - steps]
  if (entry) {
    navigation!.traverseTo(entry.key).finished?.catch(() => (returning = false))
    return
  }
  history.go(-steps)
  // Nothing tells of a step inside such a page: the next one follows after a while.
  if (isOverWebPage) retry = setTimeout(goBack, 500, 1, true)
}

/** What makes an address too long, such as a whole track, comes back after a reload but travels in no link. */
function hashOf(path: string, query: Query) {
  const short = Object.entries(query).filter(([, value = '']) => value.length <= 2000)
  return '#' + addressOf({ path, style: {} }, Object.fromEntries(short))
}

const readDepth = (state: unknown) =>
  typeof state === 'object' && state && 'depth' in state && typeof state.depth === 'number' ? state.depth : 0

let nextSave: ReturnType<typeof setTimeout> | undefined

/** What somebody types outlives also a crash: it is written soon after it changes, and at most every two seconds. */
export function saveSoon() {
  nextSave ??= setTimeout(savePages, 2000)
}

export function savePages() {
  clearTimeout(nextSave)
  nextSave = undefined
  try {
    tabStorage.setItem(KEY, JSON.stringify(openPages()))
  } catch {
    tabStorage.removeItem(KEY)
  }
}

function readSaved(): SavedPage[] {
  try {
    const saved: unknown = JSON.parse(tabStorage.getItem(KEY) ?? '[]')
    return Array.isArray(saved) && saved.every(isSavedPage) ? saved : []
  } catch {
    return []
  }
}

/** What an older app has left in this tab may look different. */
const isSavedPage = (value: unknown): value is SavedPage =>
  typeof value === 'object' && !!value && ['path', 'query', 'handed', 'told'].every(name => name in value)
