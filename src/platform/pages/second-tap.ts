/** So long (ms) does what has come under a finger take no tap of it. */
const REST = 700
/** Whoever taps on and on doesn't look: so long after each tap, another one is still of the same kind. */
const HURRY = 400
/** A finger that taps again meets about the same place: so far (px) around it. */
const NEAR = 32
/** Whoever has waited longer (ms) than this looks before tapping again. */
const PATIENCE = 10_000

const CONTROLS = 'button, a, label, input, textarea, select, [role="button"]'
/** Somebody in a hurry goes back several pages. */
const WAY_BACK = '.title-bar-back'

interface Tap {
  x: number
  y: number
  /** What was tapped. */
  control?: Element
  /** What lies there now, and from when on it takes a tap. */
  under?: Element
  ready: number
  time: number
}

const controlAt = ({ x, y }: Pick<Tap, 'x' | 'y'>) => {
  const hit = document.elementFromPoint(x, y)
  return hit?.closest(CONTROLS) ?? hit ?? undefined
}

/** A dialog takes no taps at first: what then shows in it has been there as long as it has. */
const isWithin = (inner?: Element, outer?: Element) => !!outer?.matches('dialog') && !!inner && outer.contains(inner)

/**
 * A second tap is meant for what the first one has met. Where something else has come under the finger meanwhile, the next
 * row of a list, another button of a case or another page, it takes no tap for a moment. While that may be so, the document
 * says `data-settling`.
 */
function ignoreSecondTaps() {
  const { dataset } = document.documentElement
  let last: Tap | undefined
  let isStirred = false
  let rested: ReturnType<typeof setTimeout> | undefined

  /** Asked a while after the phone has drawn what has changed, this costs next to nothing. */
  const observer = new MutationObserver(() => {
    if (isStirred) return
    isStirred = true
    dataset.settling = ''
    setTimeout(look, 100)
  })

  /** What has just changed is yet to be looked at. */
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
      Object.assign(last, { under, ready: isWithin(under, last.under) ? last.ready : now + REST })
    const rest = last && under !== last.control ? last.ready - now : 0
    clearTimeout(rested)
    if (rest > 0) rested = setTimeout(settle, rest)
    else settle()
    if (last && now - last.time > PATIENCE) forget()
  }

  function isMisled(tap: Tap) {
    if (!last || Math.hypot(tap.x - last.x, tap.y - last.y) > NEAR) return false
    if (isStirred) look()
    return !!last && tap.control !== last.control && tap.time < last.ready
  }

  function take(event: MouseEvent) {
    // Keys and scripts mean what they say.
    if (!event.isTrusted || !event.detail) return
    const { clientX: x, clientY: y } = event
    const control = controlAt({ x, y })
    const tap: Tap = { x, y, control, under: control, ready: 0, time: performance.now() }
    if (last && isMisled(tap) && !control?.matches(WAY_BACK)) {
      last.ready = Math.max(last.ready, tap.time + HURRY)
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
  // Whoever moves the page moves something else under the finger.
  for (const move of ['pointercancel', 'wheel']) addEventListener(move, forget, { capture: true, passive: true })
}

// Fetched once the first page stands: nobody needs it before.
ignoreSecondTaps()
export {}
