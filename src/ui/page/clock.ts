import { computed, onScopeDispose, readonly, ref } from 'vue'
import { msToTomorrow, today } from '@/core/dates'

const now = ref(0)
let users = 0
let timer: ReturnType<typeof setInterval> | undefined
const tick = () => (now.value = Date.now())

/** The present time in ms, once a second for as long as somebody shows it. */
export function useNow() {
  tick()
  if (!users++) timer = setInterval(tick, 1000)
  onScopeDispose(() => {
    if (!--users) clearInterval(timer)
  })
  return readonly(now)
}

const day = ref('')
let midnight: ReturnType<typeof setTimeout> | undefined
function turnDay() {
  day.value = today()
  clearTimeout(midnight)
  // The servers' clocks may be a little behind.
  midnight = setTimeout(turnDay, msToTomorrow() + 5000)
}
// A phone that sleeps over midnight hears no timer.
document.addEventListener('visibilitychange', () => midnight && turnDay())

/** The day that it is in the city, "2026-12-24", also once midnight has passed. */
export function useToday() {
  turnDay()
  return readonly(day)
}

/** Whole seconds until a moment (ms), down to 0. It goes by the clock, so that a phone that slept is not behind. */
export function useTimeLeft(end: () => number) {
  const present = useNow()
  return computed(() => Math.max(0, Math.ceil((end() - present.value) / 1000)))
}

/** Counts seconds down to 0 from a start. */
export function useCountdown() {
  const end = ref(0)
  return {
    left: useTimeLeft(() => end.value),
    start(seconds: number) {
      end.value = tick() + seconds * 1000
    },
  }
}

/** Parts of a span, for the many ways in which pages write one. */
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
