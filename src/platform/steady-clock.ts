let last = { wall: Date.now(), steady: performance.now() }
/** By how much the phone's clock was set since the app started, in ms. */
let set = 0
let wasAway = document.hidden
document.addEventListener('visibilitychange', () => (wasAway ||= document.hidden))

/**
 * Like `Date.now()`, for spans that must be right although somebody sets the phone's clock meanwhile. The browser's
 * own stopwatch stands still while a phone sleeps: what it misses counts when the app lay behind, and then only forwards.
 */
export function steadyNow() {
  const now = { wall: Date.now(), steady: performance.now() }
  const leap = now.wall - last.wall - (now.steady - last.steady)
  if (leap < -1000 || (leap > 1000 && !wasAway)) set += leap
  last = now
  wasAway = document.hidden
  return now.wall - set
}
