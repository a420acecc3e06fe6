import { shallowReactive } from 'vue'
import { clearWatch, watchLocation } from './location'

/** Tells steps from other movements. Fed with the strength of each reading in m/s² and its time in ms. */
export function createStepDetector() {
  let level = 9.81
  let last = 0
  let above = false
  return (strength: number, time: number) => {
    level += (strength - level) * 0.05
    const swing = strength - level
    if (swing < 0) above = false
    if (above || swing < 1.2 || time - last < 260) return false
    above = true
    last = time
    return true
  }
}

let steps = 0
let stopMotion: (() => void) | undefined
let report: (steps: number) => void

/** Reports the steps since counting began. Starting again while it counts changes who hears them, not the count. */
export function startSteps(counted: (steps: number) => void) {
  report = counted
  if (stopMotion) return report(steps)
  askForMotion()
  steps = 0
  const isStep = createStepDetector()
  stopMotion = watchMotion((strength, time) => {
    if (!isStep(strength, time)) return
    // The phone tells of steps after all, whatever was answered.
    motion.isRefused = false
    report(++steps)
  })
}

export function stopSteps() {
  stopMotion?.()
  stopMotion = undefined
}

export type Activity = 'stationary' | 'moving'

/** Reports whether the phone lies still. One without a sensor says that it moves: a run must not stand still for it. */
export function watchActivity(changed: (activity: Activity) => void) {
  let activity: Activity = 'moving'
  let movedAt = performance.now()
  let level = 9.81
  changed(activity)
  return watchMotion((strength, time) => {
    level += (strength - level) * 0.05
    if (Math.abs(strength - level) > 0.4) movedAt = time
    const now = time - movedAt > 5000 ? 'stationary' : 'moving'
    if (now !== activity) changed((activity = now))
  })
}

/**
 * Reports the height above the start, in whole metres. No browser reads a barometer: the height comes with the
 * position, whose trembling of a few metres would add up to mountains, so only a lasting change counts.
 */
export function watchAltitude(changed: (relative: number) => void) {
  let start: number | undefined
  let level = 0
  let told = 0
  const id = watchLocation({ highAccuracy: true }, ({ coords: { altitude } }) => {
    if (altitude === undefined) return
    if (start === undefined) changed(0)
    start ??= altitude
    level += (altitude - start - level) * 0.2
    if (Math.abs(level - told) >= 3) changed((told = Math.round(level)))
  })
  return () => clearWatch(id)
}

export const motion = shallowReactive({
  /** The phone won't tell of it: it counts no steps. */
  isRefused: false,
})
let waitsForTap = false

/**
 * An iPhone counts no steps before the user has agreed, and asks only in a tap. Whatever counts them asks by itself, at the
 * next tap where there is none: what leads to a run that begins without one asks in its own.
 */
export function askForMotion() {
  const asking = window.DeviceMotionEvent as AskingMotion | undefined
  void asking?.requestPermission?.().then(
    answer => (motion.isRefused = answer === 'denied'),
    () => {
      if (waitsForTap) return
      waitsForTap = true
      const ask = () => {
        waitsForTap = false
        askForMotion()
      }
      addEventListener('click', ask, { once: true, capture: true })
    },
  )
}

type AskingMotion = typeof DeviceMotionEvent & { requestPermission?(): Promise<PermissionState> }

function watchMotion(moved: (strength: number, time: number) => void) {
  const hear = ({ accelerationIncludingGravity: pull, timeStamp }: DeviceMotionEvent) => {
    if (pull?.x != null) moved(Math.hypot(pull.x, pull.y ?? 0, pull.z ?? 0), timeStamp)
  }
  addEventListener('devicemotion', hear)
  return () => removeEventListener('devicemotion', hear)
}
