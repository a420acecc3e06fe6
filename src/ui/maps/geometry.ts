/** A place on the earth. */
export interface Point {
  latitude: number
  longitude: number
}

const METRES_PER_DEGREE = (6_378_137 * Math.PI) / 180

/** The way from one place to another, as metres to the east and to the north. */
export function offset(from: Point, to: Point): [east: number, north: number] {
  const middle = ((from.latitude + to.latitude) / 2) * (Math.PI / 180)
  return [
    (to.longitude - from.longitude) * METRES_PER_DEGREE * Math.cos(middle),
    (to.latitude - from.latitude) * METRES_PER_DEGREE,
  ]
}

export const getDistance = (from: Point, to: Point) => Math.hypot(...offset(from, to))

/**
 * Finds the point on the straight line between two places that is closest to `place`. `part` is how far along the line
 * that point lies (0 to 1), and `metres` is its distance from `place`.
 */
export function closestOnLine(place: Point, from: Point, to: Point) {
  const [[east, north], [right, up]] = [offset(from, to), offset(from, place)]
  const square = east * east + north * north
  const part = square && Math.min(Math.max((right * east + up * north) / square, 0), 1)
  return { part, metres: Math.hypot(right - part * east, up - part * north) }
}

/** The point of a route that is nearest to a place, and its distance in metres. */
export function nearestOnRoute(place: Point, route: readonly Point[]) {
  let found = { metres: Infinity, spot: place }
  route.forEach((to, at) => {
    const from = route[Math.max(at - 1, 0)]
    const { part, metres } = closestOnLine(place, from, to)
    if (metres >= found.metres) return
    const between = (axis: keyof Point) => from[axis] + (to[axis] - from[axis]) * part
    found = { metres, spot: { latitude: between('latitude'), longitude: between('longitude') } }
  })
  return found
}
