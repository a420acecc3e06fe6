import { shallowRef, type CSSProperties } from 'vue'

/** The place that the keyboard leaves to a page that shrinks while somebody types; nothing while it is down. */
export const aboveKeyboard = shallowRef<CSSProperties>()

/** No keyboard is lower, and no bar of a browser higher, in px. */
const LOWEST = 120

const view = window.visualViewport
view?.addEventListener('resize', follow)
view?.addEventListener('scroll', follow)

function follow() {
  const { height, scale, pageTop } = view!
  const left = height * scale
  const isUp = document.body.clientHeight - left > LOWEST
  aboveKeyboard.value = isUp ? { top: `${pageTop}px`, bottom: 'auto', height: `${left}px` } : undefined
}
