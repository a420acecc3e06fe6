import { shallowRef, type CSSProperties } from 'vue'

/** Position and height of a page that shrinks while the keyboard is open; undefined while it is closed. */
export const aboveKeyboardStyle = shallowRef<CSSProperties>()

/** Every keyboard is higher than this, and every bar of a browser is lower. */
const LOWEST_KEYBOARD_PX = 120

const view = window.visualViewport
view?.addEventListener('resize', follow)
view?.addEventListener('scroll', follow)

function follow() {
  const { height, scale, pageTop } = view!
  const left = height * scale
  const isUp = document.body.clientHeight - left > LOWEST_KEYBOARD_PX
  aboveKeyboardStyle.value = isUp ? { top: `${pageTop}px`, bottom: 'auto', height: `${left}px` } : undefined
}

/** Moves an element at the foot of the screen up, so that the keyboard doesn't cover it. Never moves it off the screen. */
export function raiseAboveKeyboard(element: HTMLElement) {
  if (!view) return
  const covered = document.body.clientHeight - view.offsetTop - view.height
  element.style.marginBottom = `${Math.min(covered, element.offsetTop - view.offsetTop)}px`
}
