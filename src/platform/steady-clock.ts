let lastReading = { wall: Date.now(), steady: performance.now() }
/** By how much the phone's clock was changed since the app started, in ms. */
let clockShiftMs = 0
let wasAway = document.hidden
document.addEventListener('visibilitychange', () => (wasAway ||= document.hidden))

/**
 * Like `Date.now()`, but for measuring time: it stays right even if somebody changes the phone's clock meanwhile.
 * `performance.now()` alone won't do, as it stops while the phone sleeps. So if the clock has leapt forward while the
 * app was in the background, the phone has slept, and the leap counts as time.
 */
export function steadyNow() {
  const now = { wall: Date.now(), steady: performance.now() }
  const leap = now.wall - lastReading.wall - (now.steady - lastReading.steady)
  if (leap < -1000 || (leap > 1000 && !wasAway)) clockShiftMs += leap
  lastReading = now
  wasAway = document.hidden
  return now.wall - clockShiftMs
}
