import { computed, onScopeDispose, readonly, ref } from 'vue'
import { msToTomorrow, today } from '@/core/values/dates'

const now = ref(0)
let usersOfNow = 0
let timer: ReturnType<typeof setInterval> | undefined
const tick = () => (now.value = Date.now())

/** The present time in ms, updated every second while a component uses it. */
export function useNow() {
  tick()
  if (!usersOfNow++) timer = setInterval(tick, 1000)
  onScopeDispose(() => {
    if (!--usersOfNow) clearInterval(timer)
  })
  return readonly(now)
}

const day = ref('')
let midnight: ReturnType<typeof setTimeout> | undefined
function turnDay() {
  day.value = today()
  clearTimeout(midnight)
  // Five seconds late, as the servers' clocks may be a little behind.
  midnight = setTimeout(turnDay, msToTomorrow() + 5000)
}
// Timers don't run while the phone sleeps, so midnight may have passed.
document.addEventListener('visibilitychange', () => midnight && turnDay())

/** Today's date in the city, such as "2026-12-24". It changes at midnight. */
export function useToday() {
  turnDay()
  return readonly(day)
}

/**
 * Whole seconds until a moment (ms), down to 0. They follow the clock, so they are right even after the phone has
 * slept.
 */
export function useTimeLeft(end: () => number) {
  const present = useNow()
  return computed(() => Math.max(0, Math.ceil((end() - present.value) / 1000)))
}

/** Counts down to 0, from the number of seconds that `start` is given. */
export function useCountdown() {
  const end = ref(0)
  return {
    left: useTimeLeft(() => end.value),
    start(seconds: number) {
      end.value = tick() + seconds * 1000
    },
  }
}

/** Splits a duration into its parts. Pages write them in different ways. */
export function spanParts(ms: number) {
  const seconds = Math.max(0, Math.floor(ms / 1000))
  return {
    days: Math.floor(seconds / 86_400),
    hours: Math.floor(seconds / 3600) % 24,
    minutes: Math.floor(seconds / 60) % 60,
    seconds: seconds % 60,
  }
}

export const twoDigits = (number: number) => String(number).padStart(2, '0')
