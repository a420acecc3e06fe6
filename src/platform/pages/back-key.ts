import { ref } from 'vue'
import { back, topPage, type Page } from './stack'

interface BackKeyTaker {
  close(): void
  /** The page that the sheet or dialog belongs to, if any. The back key only closes it while this page is on top. */
  page?: Page
}
const backKeyTakers: BackKeyTaker[] = []
const isSeen = ({ page }: BackKeyTaker) => !page || page === topPage()

/**
 * Handles the phone's back key or gesture. This closes the sheet or dialog over the page, if there is one. Otherwise,
 * the page may handle the key itself. If it doesn't, the app goes back a page.
 */
export function pressBack() {
  const taker = backKeyTakers.findLast(isSeen)
  if (taker) {
    backKeyTakers.splice(backKeyTakers.indexOf(taker), 1)
    taker.close()
  } else if (!topPage()?.window.run('backPress').includes(true)) back()
  guardBackKey()
}

/**
 * Lets the back key close a sheet or dialog: its next press calls `close` instead of leaving the page. Returns the
 * function that undoes this.
 */
export function takeBackKey(close: () => void, page?: Page) {
  const taker = { close, page }
  backKeyTakers.push(taker)
  guardBackKey()
  return () => {
    const at = backKeyTakers.indexOf(taker)
    if (at >= 0) backKeyTakers.splice(at, 1)
    guardBackKey()
  }
}

/**
 * Returns a function that tells whether the present page is still on top. If a sheet or dialog is open now, that must
 * still be open, too.
 */
export function createOnTopCheck() {
  const page = topPage()
  const sheet = backKeyTakers.findLast(isSeen)
  return () => page === topPage() && (!sheet || backKeyTakers.includes(sheet))
}

/** Newer browsers have this. It gets the back key or gesture before the history does. */
interface CloseWatcher {
  onclose: () => void
  destroy(): void
}
const { CloseWatcher } = window as { CloseWatcher?: new () => CloseWatcher }
let watcher: CloseWatcher | undefined

/**
 * For browsers without a `CloseWatcher`: how many extra entries the history has above the page. Each press of the back
 * key without a tap in between uses one up.
 */
export const extraHistoryEntries = ref(0)

/**
 * Keeps the back key away from the browser's history while a page or a sheet handles it. The history only takes new
 * entries after a tap, so a second press without one would leave the app, even during a run.
 */
export function guardBackKey() {
  const wanted = backKeyTakers.some(isSeen) || !!topPage()?.window.hears('backPress')
  extraHistoryEntries.value = wanted && !CloseWatcher ? 2 : 0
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
