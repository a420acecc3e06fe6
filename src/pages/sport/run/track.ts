import { toRaw } from 'vue'
import { readRecord } from '@/platform/pages'
import type { MapMarker } from '@/ui/map'
import type { Point } from '@/ui/track'

/** More points than this no screen can show apart. */
const MOST = 2000
/** In degrees: about a metre. */
const FINEST = 0.00001

/** The server has every point; this track is for drawing, so it is thinned whenever it has grown long. */
export function addPoint(run: { track: Point[] }, point: Point) {
  run.track.push(point)
  if (run.track.length > MOST) run.track = forDrawing(toRaw(run.track))
}

/** As many points of a track as a screen shows apart. */
export function forDrawing(track: Point[]) {
  for (let tolerance = FINEST; track.length > MOST / 2; tolerance *= 2) track = thin(track, tolerance)
  return track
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

/** Where a way begins and where it ends, or has got to. */
export function trackMarkers(track: readonly Point[]): MapMarker[] {
  const [first] = track
  const last = track.at(-1)
  if (!first || !last) return []
  return [
    { id: '1', iconPath: '/static/sport/endMap.png', width: 30, height: 30, anchor: { x: 0.5, y: 0.5 }, ...first },
    { id: '2', iconPath: '/static/sport/startMap.png', width: 30, height: 34, ...last },
  ]
}

/** The points of a route that came with an address; what is no place is left out. */
export function readRoute(text: string | undefined): Point[] {
  const points = readRecord<Partial<Record<keyof Point, unknown>>[]>(text)
  if (!Array.isArray(points)) return []
  return points
    .map(point => ({ latitude: Number(point?.latitude), longitude: Number(point?.longitude) }))
    .filter(({ latitude, longitude }) => latitude && longitude)
}
