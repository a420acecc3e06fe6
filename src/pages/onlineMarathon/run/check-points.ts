import { closestOnLine, getDistance, type Point } from '@/ui/maps/geometry'

export interface RoutePoint extends Point {
  /** Read aloud when the runner passes the point; may be empty. */
  retreat_rule: string
}

/** Reads the check points of a route in order, from start to finish. Those without a valid position are left out. */
export function readLine(text: unknown): RoutePoint[] {
  let rows: unknown = text
  try {
    if (typeof text === 'string') rows = JSON.parse(text)
  } catch {
    return []
  }
  if (!Array.isArray(rows)) return []
  return rows
    .map((row: { lat?: unknown; lng?: unknown; retreat_rule?: unknown } | null) => ({
      latitude: Number(row?.lat),
      longitude: Number(row?.lng),
      retreat_rule: typeof row?.retreat_rule === 'string' ? row.retreat_rule : '',
    }))
    .filter(({ latitude, longitude }) => latitude && longitude)
}

/** How near a runner must come to a check point. */
const POINT_RADIUS_M = 20
/**
 * Share of the route between two check points that must be run for the second one to count. Positions cut corners a
 * little, so it is less than 1; real short cuts save more.
 */
const MIN_SHARE_RUN = 0.8

/**
 * Decides which check points a runner has passed. They count in the order of the route, but a missed point doesn't stop
 * later ones from counting. A point counts only once the way to it has been run, as a route with laps, or out and back,
 * passes the same place more than once.
 */
export function createCheckPointTracker(route: readonly RoutePoint[]) {
  const along = route.reduce<number[]>(
    (sums, point, at) => [...sums, at ? sums[at - 1] + getDistance(route[at - 1], point) : 0],
    [],
  )
  /** Index of the latest check point that counted, and the metres that the runner had run up to this point. */
  let passed = { at: -1, metres: 0 }
  let count = 0
  let last: (Point & { metres: number }) | undefined
  /** Metres that don't count for the runner's distance, such as the way between an interruption and the restart. */
  let unmeasured = 0

  return {
    /**
     * Adds the next position. `credited` is the runner's distance so far, in metres. Returns the check points that the
     * runner has passed since the last position.
     */
    add(place: Point & { starts?: true }, credited: number): RoutePoint[] {
      if (place.starts && last) unmeasured += getDistance(last, place)
      const here = { latitude: place.latitude, longitude: place.longitude, metres: credited + unmeasured }
      const from = last ?? here
      last = here
      const found: RoutePoint[] = []
      for (let at = passed.at + 1; at < route.length; at++) {
        const { part, metres: beside } = closestOnLine(route[at], from, here)
        if (beside > POINT_RADIUS_M) continue
        const metres = from.metres + (here.metres - from.metres) * part
        const between = along[at] - (along[passed.at] ?? 0)
        if (metres - passed.metres < MIN_SHARE_RUN * between - POINT_RADIUS_M) continue
        passed = { at, metres }
        count++
        found.push(route[at])
      }
      return found
    },
    get count() {
      return count
    },
  }
}

/** Whether enough points were passed: for "80%" more than 80 %, for "3" more than three; all points always suffice. */
export function passStandardMet(passed: number, points: number, standard: string) {
  if (points && passed >= points) return true
  return standard.includes('%') ? passed / points > Number(standard.replace('%', '')) / 100 : passed > Number(standard)
}
