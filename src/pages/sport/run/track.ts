import { toRaw } from 'vue'
import type { Point } from '@/ui/track'

/** More points than this no screen can show apart. */
const MOST = 2000
/** In degrees: about a metre. */
const FINEST = 0.00001

/** The server has every point; this track is for drawing, so it is thinned whenever it has grown long. */
export function addPoint(run: { track: Point[] }, point: Point) {
  run.track.push(point)
  if (run.track.length <= MOST) return
  let thinned: Point[] = toRaw(run.track)
  for (let tolerance = FINEST; thinned.length > MOST / 2; tolerance *= 2) thinned = thin(thinned, tolerance)
  run.track = thinned
}

/** Leaves out the points that lie closer to the remaining line than the tolerance. */
export function thin(points: readonly Point[], tolerance: number): Point[] {
  const kept = new Set([0, points.length - 1])
  const stretches = [[0, points.length - 1]]
  for (let stretch = stretches.pop(); stretch; stretch = stretches.pop()) {
    const [from, to] = stretch
    let farthest = 0
    let split = 0
    for (let at = from + 1; at < to; at++) {
      const distance = distanceToLine(points[at], points[from], points[to])
      if (distance > farthest) [farthest, split] = [distance, at]
    }
    if (farthest <= tolerance) continue
    kept.add(split)
    stretches.push([from, split], [split, to])
  }
  return points.filter((_, at) => kept.has(at))
}

function distanceToLine(point: Point, from: Point, to: Point) {
  const [north, east] = [to.latitude - from.latitude, to.longitude - from.longitude]
  const [up, right] = [point.latitude - from.latitude, point.longitude - from.longitude]
  const square = north * north + east * east
  const along = square && Math.min(Math.max((up * north + right * east) / square, 0), 1)
  return Math.hypot(up - along * north, right - along * east)
}
