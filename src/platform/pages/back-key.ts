import { onScopeDispose, ref, watch, type Ref } from 'vue'
import { back, topPage, type Page } from './stack'

interface Taker {
  close(): void
  /** What belongs to a page has no part in the key while another page lies on top. */
  page?: Page
}
const takers: Taker[] = []
const isSeen = ({ page }: Taker) => !page || page === topPage()

/** What the phone's back key or gesture does: what lies over the pages closes first, then the page may take it over. */
export function pressBack() {
  const taker = takers.findLast(isSeen)
  if (taker) {
    takers.splice(takers.indexOf(taker), 1)
    taker.close()
  } else if (!topPage()?.window.run('backPress').includes(true)) back()
  guardBackKey()
}

/** While something lies over the pages, the back key closes it first. Answers how to give the key back. */
export function takeBackKey(close: () => void, page?: Page) {
  const taker = { close, page }
  takers.push(taker)
  guardBackKey()
  return () => {
    const at = takers.indexOf(taker)
    if (at >= 0) takers.splice(at, 1)
    guardBackKey()
  }
}

/** Answers whether the page that is on top now still is, with the sheet that somebody taps in. */
export function whileSeen() {
  const page = topPage()
  const sheet = takers.findLast(isSeen)
  return () => page === topPage() && (!sheet || takers.includes(sheet))
}

/** For a pop-up that a page shows and hides by itself: while it is shown, the back key hides it. */
export function closeOnBack(shown: Ref<boolean>) {
  let giveBack = () => {}
  const follow = (isShown: boolean) => {
    giveBack()
    giveBack = isShown ? takeBackKey(() => (shown.value = false), topPage()) : () => {}
  }
  watch(shown, follow, { immediate: true })
  onScopeDispose(() => follow(false))
}

/** Takes the back key or gesture where the browser hands it out, before it reaches the history. */
interface CloseWatcher {
  onclose: () => void
  destroy(): void
}
const { CloseWatcher } = window as { CloseWatcher?: new () => CloseWatcher }
let watcher: CloseWatcher | undefined

/** Without a `CloseWatcher`, so many steps lie above the page in the history, one for each press without a tap. */
export const spareSteps = ref(0)

/**
 * Without a tap in between, a browser lets no page come back into its history twice: the second press would leave
 * the app, in the middle of a run. So while a page or a sheet wants the key for itself, the history never sees it.
 */
export function guardBackKey() {
  const wanted = takers.some(isSeen) || !!topPage()?.window.hears('backPress')
  spareSteps.value = wanted && !CloseWatcher ? 2 : 0
  if (!wanted) {
    watcher?.destroy()
    watcher = undefined
  } else if (!watcher && CloseWatcher) {
    watcher = new CloseWatcher()
    watcher.onclose = () => {
      watcher = undefined
      pressBack()
    }
  }
}
