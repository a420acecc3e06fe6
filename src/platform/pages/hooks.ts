import {
  hasInjectionContext,
  inject,
  onBeforeMount,
  onMounted,
  onScopeDispose,
  onUnmounted,
  reactive,
  watch,
  type InjectionKey,
  type Ref,
  type WatchSource,
} from 'vue'
import { createEvents, type Events, type Listener } from '../events'
import { savePagesSoon } from './address'
import { guardBackKey, takeBackKey } from './back-key'
import type { PageStyle, Query } from './route'
import { pageStack, topPage, type Page } from './stack'
import type { Hook, HookName, Methods, PageWindow } from './window'

export const pageKey: InjectionKey<Page> = Symbol('page')
export const windowKey: InjectionKey<PageWindow> = Symbol('window')

/** The page that the calling component belongs to. */
export function usePage(): Page {
  const page = inject(pageKey)
  if (!page) throw new Error('Called outside a page')
  return page
}

/** Like `usePage`, but returns undefined outside of a page: for code that is also used elsewhere. */
export const usePageIfAny = () => (hasInjectionContext() ? inject(pageKey, undefined) : undefined)

/** The page or sub-window that the calling component belongs to. */
export const useWindow = () => inject(windowKey, undefined) ?? usePage().window

/** Runs once, when the whole script of the page has run and before it is drawn. */
export function onLoad(load: (query: Query) => void) {
  const { query } = useWindow()
  onBeforeMount(() => load(query))
}

/**
 * Runs when the user returns from another page or app, as the data shown may be outdated. Also runs when `bound`
 * changes while the page is visible, and when an action of another page ends only after the user has left that page.
 */
export function onReturn(renew: () => void, bound?: WatchSource) {
  const page = usePageIfAny()
  if (!page) return
  // After a reload, a page may be loaded while another one covers it.
  let isAway = !page.window.visible
  let isGone = false
  onHide(() => (isAway = true))
  onShow(() => {
    if (isAway && !isGone) renew()
    isAway = false
  })
  useWindow().on('renew', () => isGone || renew())
  if (bound) watch(bound, () => isAway || renew())
  // Once the component has been removed, `renew` no longer runs, even if the page is still open.
  onUnmounted(() => (isGone = true))
}

/** Runs once, when the page is drawn. */
export const onReady = (ready: () => void) => onMounted(ready)

const hook =
  <Name extends HookName>(name: Name) =>
  (run: Hook<Name>) =>
    useWindow().on(name, run)

/** Runs after `onLoad`, on every return to the page and whenever the app comes to the front. */
export const onShow = hook('show')
export const onHide = hook('hide')
export const onUnload = hook('unload')
/** Runs when the page is pulled down. The refresh icon is shown until the promise that the hook returns has settled. */
export const onPullDown = hook('pullDown')
export const onReachBottom = hook('reachBottom')
export const onPageScroll = hook('scroll')
export const onBarButton = hook('barButton')
/** Return true to stay on the page. */
export function onBackPress(press: Hook<'backPress'>) {
  useWindow().on('backPress', press)
  guardBackKey()
}

/** For a pop-up that a page shows and hides by itself: while it is shown, the back key hides it. */
export function closeOnBack(shown: Ref<boolean>) {
  const page = usePageIfAny()
  let giveBack = () => {}
  const follow = (isShown: boolean) => {
    giveBack()
    giveBack = isShown ? takeBackKey(() => (shown.value = false), page) : () => {}
  }
  watch(shown, follow, { immediate: true })
  onScopeDispose(() => follow(false))
}

/** Offers methods to the page that lies above. */
export function offerToPageAbove(methods: Methods) {
  Object.assign(usePage().window.offers, methods)
}

/**
 * Calls a method that the page below offers, and returns its result. If it isn't offered, nothing happens. Call this
 * before going back.
 */
export const callPageBelow = (method: string, ...values: unknown[]) =>
  pageStack.value.at(-2)?.window.call(method, ...values)

/**
 * Exchanges events with the page that opened this one. Events that were sent before this page was loaded arrive, too.
 */
export function useOpenerEvents() {
  const { opener } = usePage()
  return { on: opener.listen, emit: opener.answer }
}

const pageEvents = new WeakMap<Page, Events>()

/** Events between a page and its own sub-windows. Listeners are removed with the component that has added them. */
export function usePageEvents(): Pick<Events, 'on' | 'emit'> {
  const page = usePage()
  const events = pageEvents.get(page) ?? createEvents()
  pageEvents.set(page, events)
  return {
    emit: events.emit,
    on<T>(name: string, listener: Listener<T>) {
      const stop = events.on(name, listener)
      onUnmounted(stop)
      return stop
    },
  }
}

/**
 * State of the calling page that survives a reload and a crash, such as what the user has typed. It is dropped when the
 * page closes. Never put secrets here. If a page has several drafts, each needs its own `name`.
 */
export function useDraft<Draft extends object>(start: Draft, name = 'draft') {
  const { kept } = usePage()
  const draft = reactive({ ...start, ...(kept[name] as Draft | undefined) })
  kept[name] = draft
  watch(draft, savePagesSoon)
  return draft
}

/** Changes how the calling page looks: its title, its bar. */
export function usePageStyle() {
  const page = usePage()
  return (style: Partial<PageStyle>) => Object.assign(page.style, style)
}

/** A sub-window of the calling page, by the id that the route table gives it. */
export function useSubWindow(id: string): PageWindow {
  const found = usePage().subWindows.get(id)
  if (!found) throw new Error(`This page has no sub-window ${id}`)
  return found
}

export const isOnTop = (path: string) => topPage()?.route.path === path.replace(/^\//, '')
