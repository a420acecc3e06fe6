/** An element that has just appeared under the finger ignores taps for this time. */
const SETTLE_MS = 700
/** After an ignored tap, others are ignored for at least this time: a user who taps again and again isn't looking. */
const HURRY_MS = 400
/** Taps within this distance hit the same place. */
const SAME_PLACE_PX = 32
/** A tap is forgotten after this time: by then, users look before they tap again. */
const FORGET_MS = 10_000

const CONTROLS = 'button, a, label, input, textarea, select, [role="button"]'
/** The back button takes every tap, as users who are in a hurry go back several pages. */
const BACK_BUTTON = '.title-bar-back'

interface Tap {
  x: number
  y: number
  /** The element that was tapped. */
  control?: Element
  /** The element that is now at the place of the tap. */
  under?: Element
  /** Until this time, another tap at the same place only counts if it hits `control` again. */
  ready: number
  time: number
}

const controlAt = ({ x, y }: Pick<Tap, 'x' | 'y'>) => {
  const hit = document.elementFromPoint(x, y)
  return hit?.closest(CONTROLS) ?? hit ?? undefined
}

/**
 * Whether `outer` is a dialog that contains `inner`. A new dialog ignores taps at first anyway, so its elements need no
 * waiting time of their own.
 */
const isWithin = (inner?: Element, outer?: Element) => !!outer?.matches('dialog') && !!inner && outer.contains(inner)

/**
 * Ignores a second tap that hits something else than the first did, because the page has changed under the finger: the
 * next row of a list, for example, another button, or another page. While this is possible, the document has the
 * attribute `data-settling`.
 */
function ignoreSecondTaps() {
  const { dataset } = document.documentElement
  let last: Tap | undefined
  let isStirred = false
  let rested: ReturnType<typeof setTimeout> | undefined

  /**
   * When the page has changed, checks what is now at the place of the last tap. This waits until the phone has drawn the
   * change, and so costs next to nothing.
   */
  const observer = new MutationObserver(() => {
    if (isStirred) return
    isStirred = true
    dataset.settling = ''
    setTimeout(look, 100)
  })

  /**
   * Removes the attribute `data-settling`, which says that taps may be ignored. Keeps it if the page has changed again
   * and `look` hasn't checked that yet.
   */
  function settle() {
    if (!isStirred) delete dataset.settling
  }

  function forget() {
    last = undefined
    observer.disconnect()
    look()
  }

  function look() {
    isStirred = false
    const now = performance.now()
    const under = last && controlAt(last)
    if (last && under !== last.under)
      Object.assign(last, { under, ready: isWithin(under, last.under) ? last.ready : now + SETTLE_MS })
    const rest = last && under !== last.control ? last.ready - now : 0
    clearTimeout(rested)
    if (rest > 0) rested = setTimeout(settle, rest)
    else settle()
    if (last && now - last.time > FORGET_MS) forget()
  }

  function isMisled(tap: Tap) {
    if (!last || Math.hypot(tap.x - last.x, tap.y - last.y) > SAME_PLACE_PX) return false
    if (isStirred) look()
    return !!last && tap.control !== last.control && tap.time < last.ready
  }

  function take(event: MouseEvent) {
    // Clicks by keys and scripts always count: only a finger can hit the wrong element.
    if (!event.isTrusted || !event.detail) return
    const { clientX: x, clientY: y } = event
    const control = controlAt({ x, y })
    const tap: Tap = { x, y, control, under: control, ready: 0, time: performance.now() }
    if (last && isMisled(tap) && !control?.matches(BACK_BUTTON)) {
      last.ready = Math.max(last.ready, tap.time + HURRY_MS)
      event.preventDefault()
      event.stopImmediatePropagation()
      return
    }
    last = tap
    observer.observe(document.body, {
      subtree: true,
      childList: true,
      attributeFilter: ['class', 'style', 'hidden', 'inert', 'open'],
    })
  }

  addEventListener('click', take, true)
  // When the user scrolls, the last tap is forgotten: the next one is meant for what is under the finger by then.
  for (const move of ['pointercancel', 'wheel']) addEventListener(move, forget, { capture: true, passive: true })
}

// main.ts loads this file after the first page, which doesn't need it.
ignoreSecondTaps()
export {}
