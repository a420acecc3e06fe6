import type { StoredRun } from '@/core/runs/stored'
import { clearWatch, watchLocation, type Position } from '@/platform/location'
import { onUnload } from '@/platform/pages'
import { startSteps, stopSteps, watchMotionState } from '@/platform/sensors'
import type { RunKind } from './kinds'

/** In m/s. Faster runners move even if their phone feels no motion, for example in a wheelchair. */
const MOVING_SPEED = 1

/**
 * Follows a runner from `start` to `stop`, at the latest until the page closes. `located` is called for each position.
 * If the runner stands still, the position must not count. Only iPhones notice that, and only they count steps.
 */
export function useRunSensors(
  { isIphone, isRoute }: RunKind,
  run: StoredRun,
  located: (position: Position, isStanding: boolean) => void,
) {
  let watch: number | undefined
  let isStill = false
  let stopFeeling = () => {}

  function stop() {
    if (watch !== undefined) clearWatch(watch)
    watch = undefined
    stopSteps()
    stopFeeling()
    isStill = false
  }
  onUnload(stop)

  return {
    start() {
      if (watch !== undefined) return
      watch = watchLocation({ highAccuracy: true, maximumAge: 3000 }, position =>
        located(position, isStill && !(Number(position.coords.speed) > MOVING_SPEED)),
      )
      if (!isIphone) return
      const before = run.steps
      startSteps(counted => (run.steps = before + counted))
      // Along a route, all positions count.
      if (!isRoute) stopFeeling = watchMotionState(motion => (isStill = motion === 'stationary'))
    },
    stop,
  }
}
