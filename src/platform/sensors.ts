import { shallowReactive } from 'vue'
import { clearWatch, watchLocation } from './location'

/**
 * Returns a function that tells whether a reading of the motion sensor is a step. It takes the strength in m/s² and the
 * time in ms.
 */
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

/**
 * Counts steps, and reports their number since the start. If they are being counted already, the count goes on, and is
 * reported to the new function.
 */
export function startSteps(counted: (steps: number) => void) {
  report = counted
  if (stopMotion) return report(steps)
  askForMotion()
  steps = 0
  const isStep = createStepDetector()
  stopMotion = watchMotion((strength, time) => {
    if (!isStep(strength, time)) return
    // The phone reports motion after all, even if it has refused permission.
    motion.isRefused = false
    report(++steps)
  })
}

export function stopSteps() {
  stopMotion?.()
  stopMotion = undefined
}

export type MotionState = 'stationary' | 'moving'

/** Reports whether the phone lies still. A phone without a sensor counts as moving, as a run must not stop for that. */
export function watchMotionState(changed: (state: MotionState) => void) {
  let state: MotionState = 'moving'
  let movedAt = performance.now()
  let level = 9.81
  changed(state)
  return watchMotion((strength, time) => {
    level += (strength - level) * 0.05
    if (Math.abs(strength - level) > 0.4) movedAt = time
    const now = time - movedAt > 5000 ? 'stationary' : 'moving'
    if (now !== state) changed((state = now))
  })
}

/**
 * Reports the height above the start, in whole metres. Browsers can't read a barometer, and the height in positions
 * varies by a few metres, which would add up to mountains. So only lasting changes count.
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
  /** Whether the phone doesn't let the app read its motion. Steps are not counted then. */
  isRefused: false,
})
let waitsForTap = false

/**
 * Asks an iPhone for permission to count steps. The phone only shows the question during a tap, so otherwise this waits
 * for the next tap. `startSteps` asks by itself. But if a run begins without a tap, call this earlier, in the tap that
 * leads to the run.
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
