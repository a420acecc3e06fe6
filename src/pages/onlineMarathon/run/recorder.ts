import { shallowReactive } from 'vue'
import { openTrack, type Fix, type StoredRun } from '@/core/runs/stored'
import type { Point } from '@/ui/maps/geometry'
import { createCheckPointTracker, type RoutePoint } from './check-points'
import { createMeter } from './meter'

/**
 * Stores the positions of a run, and computes its distance and check points from them. After a reload, or when the
 * route is loaded late, both are computed again from all stored positions.
 */
export function createRecorder(run: StoredRun) {
  const track = openTrack(run)
  /** The runner's track for the map: a list of points for each stretch between two pauses. */
  const stretches = shallowReactive<Point[][]>([])
  let route: readonly RoutePoint[] = []
  let meter = createMeter()
  let tracker = createCheckPointTracker(route)
  /** Whether the next position begins a stretch. */
  let starts = true

  function judge(fix: Fix) {
    if (fix.starts || !stretches.length) stretches.push(shallowReactive([]))
    stretches.at(-1)!.push(meter.add(fix))
    return tracker.add(fix, meter.metres)
  }

  function judgeAll() {
    meter = createMeter()
    tracker = createCheckPointTracker(route)
    stretches.length = 0
    track.fixes.forEach(judge)
    note()
  }

  function note() {
    run.distance = meter.metres / 1000
    run.ncount = tracker.count
  }
  judgeAll()

  return {
    fixes: track.fixes,
    stretches,
    /** Adds a position. Returns the check points that the runner has passed with it. */
    add(position: Omit<Fix, 'starts'>) {
      const fix: Fix = starts ? { ...position, starts } : position
      starts = false
      track.add(fix)
      const passed = judge(fix)
      note()
      return passed
    },
    /** Call this for a pause: the way to the next position then doesn't count. */
    endStretch() {
      starts = true
    },
    /** The check points of the route; empty if the run follows none. */
    get route() {
      return route
    },
    follow(points: readonly RoutePoint[]) {
      route = points
      judgeAll()
    },
  }
}
