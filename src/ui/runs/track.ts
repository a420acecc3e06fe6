import type { Point } from '@/ui/maps/geometry'

type Place = [latitude: number, longitude: number]

export interface VisibleArea {
  south: number
  west: number
  north: number
  east: number
  /** The size of a pixel of the screen, in degrees. */
  dot: number
}

/**
 * The parts of a track that are in view, with no more points than the screen has pixels for. So a marathon of 20,000
 * points is drawn as quickly as a walk.
 */
export function visiblePart(points: readonly Point[], { south, west, north, east, dot }: VisibleArea): Place[][] {
  const stretches: Place[][] = []
  let open = false
  let last: Place | undefined
  for (let at = 0; at < points.length; at++) {
    const { latitude, longitude } = points[at]
    if (last && at < points.length - 1 && Math.abs(latitude - last[0]) < dot && Math.abs(longitude - last[1]) < dot)
      continue
    const next: Place = [latitude, longitude]
    const touches =
      !!last &&
      Math.max(last[0], latitude) >= south &&
      Math.min(last[0], latitude) <= north &&
      Math.max(last[1], longitude) >= west &&
      Math.min(last[1], longitude) <= east
    if (touches && open) stretches.at(-1)!.push(next)
    else if (touches) stretches.push([last!, next])
    open = touches
    last = next
  }
  return stretches
}

/** Arrowheads that show the direction of a line. `every` is the distance between them, in pixels. */
export function arrows(stretches: Place[][], dot: number, every = 90): Place[][] {
  const hooks: Place[][] = []
  // On the map, a degree of longitude is shorter than one of latitude by this factor.
  const squeeze = Math.cos(((stretches[0]?.[0][0] ?? 0) * Math.PI) / 180)
  for (const stretch of stretches) {
    let way = every / 2
    for (let at = 1; at < stretch.length; at++) {
      const [from, to] = [stretch[at - 1], stretch[at]]
      const north = (to[0] - from[0]) / squeeze
      const east = to[1] - from[1]
      const length = Math.hypot(north, east) / dot
      for (way += length; way >= every; way -= every) {
        const part = 1 - (way - every) / length
        const tip: Place = [from[0] + (to[0] - from[0]) * part, from[1] + east * part]
        const direction = Math.atan2(north, east)
        const wing = (turn: number): Place => [
          tip[0] - Math.sin(direction + turn) * 5 * dot * squeeze,
          tip[1] - Math.cos(direction + turn) * 5 * dot,
        ]
        hooks.push([wing(0.7), tip, wing(-0.7)])
      }
    }
  }
  return hooks
}

/** The most points of a track that a screen can show separately. */
export const MAX_POINTS = 2000
/** How far a point may lie from a simplified track, in degrees: about a metre. */
export const TOLERANCE_DEGREES = 0.00001

/** Reduces a track to as many points as a screen can show apart. */
export function simplifyForDrawing(track: Point[]) {
  for (let tolerance = TOLERANCE_DEGREES; track.length > MAX_POINTS / 2; tolerance *= 2)
    track = simplify(track, tolerance)
  return track
}

/** Leaves out the points that lie closer to the remaining line than the tolerance. */
export function simplify(points: readonly Point[], tolerance: number): Point[] {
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
