import { closest, getDistance, type Point } from '@/ui/maps/geometry'

export interface RoutePoint extends Point {
  /** Said when it is passed; may be empty. */
  retreat_rule: string
}

/** The check points of a route, in their order; the first is its start, the last its finish. What is no place is left out. */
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

/** How near somebody must come, in metres. */
const NEAR = 20
/** The part of the way between two points that must have been run: receivers cut corners, short cuts cut more. */
const ENOUGH = 0.8

/**
 * Says which check points were passed. They count in their order, and each only after the way to it was run: on a course
 * of laps, or out and back, all of them lie where the runner comes by early. A missed one ends nothing.
 */
export function createReferee(route: readonly RoutePoint[]) {
  const along = route.reduce<number[]>(
    (sums, point, at) => [...sums, at ? sums[at - 1] + getDistance(route[at - 1], point) : 0],
    [],
  )
  /** The latest that counted, and how far somebody had run there. */
  let passed = { at: -1, metres: 0 }
  let count = 0
  let last: (Point & { metres: number }) | undefined
  /** Ways that no meter credits, as over a break-off. */
  let unmeasured = 0

  return {
    /** Takes the next position with the metres credited so far, and answers the points that now count. */
    add(place: Point & { starts?: true }, credited: number): RoutePoint[] {
      if (place.starts && last) unmeasured += getDistance(last, place)
      const here = { latitude: place.latitude, longitude: place.longitude, metres: credited + unmeasured }
      const from = last ?? here
      last = here
      const found: RoutePoint[] = []
      for (let at = passed.at + 1; at < route.length; at++) {
        const { part, metres: beside } = closest(route[at], from, here)
        if (beside > NEAR) continue
        const metres = from.metres + (here.metres - from.metres) * part
        const between = along[at] - (along[passed.at] ?? 0)
        if (metres - passed.metres < ENOUGH * between - NEAR) continue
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

/** "80%" of the points or more than "3" of them; exactly as many are not enough, but more than all nobody can pass. */
export function passStandardMet(passed: number, points: number, standard: string) {
  if (points && passed >= points) return true
  return standard.includes('%') ? passed / points > Number(standard.replace('%', '')) / 100 : passed > Number(standard)
}
