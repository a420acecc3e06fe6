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
