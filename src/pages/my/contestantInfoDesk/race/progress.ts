import { getDistance, type Place } from './course'

/** A course as a runner meets it: a place every few metres, however its servers spaced it. */
export interface Measure {
  places: readonly Place[]
  /** Between two of its places, in metres. */
  step: number
}

export type Sighting = Place & { at: number }

/** How far somebody is along a course. Metres count from its start, times are in ms. */
export interface Progress {
  startedAt: number
  /** The farthest that they have been, and since when. */
  covered: number
  coveredAt: number
  /** Where they are: who goes back for a lost glove is behind that. */
  metre: number
  seen?: Place
  seenAt: number
}

const STEP = 10
/** These are in metres. */
const REACHED = 40
const ASTRAY = 200
const AT_FINISH = 30
/** How much farther than they can be somebody may seem to be. */
const TREMBLING = 50
/** Who is so far back on their own way has turned where nobody saw it. */
const BACK = 500

/** In metres a second. */
const USUAL = 3
const FASTEST = 7
const FASTEST_FOR_LONG = 5
/** Times their own pace. */
const SPURT = 1.3

const metresBetween = (from: Place, to: Place) => getDistance(from.lat, from.lng, to.lat, to.lng) * 1000

export function measure(course: readonly Place[]): Measure {
  const sums = [0]
  course.slice(1).forEach((place, at) => sums.push(sums[at]! + metresBetween(course[at]!, place)))
  const length = sums.at(-1)!
  const count = Math.ceil(length / STEP)
  if (!count) return { places: course.slice(0, 1), step: 0 }
  const step = length / count
  let next = 1
  const places = Array.from({ length: count + 1 }, (_, index) => {
    while (next < course.length - 1 && sums[next]! < index * step) next++
    const [from, to] = [course[next - 1]!, course[next]!]
    const part = Math.min((index * step - sums[next - 1]!) / (sums[next]! - sums[next - 1]! || 1), 1)
    return { lat: from.lat + (to.lat - from.lat) * part, lng: from.lng + (to.lng - from.lng) * part }
  })
  return { places, step }
}

export const lengthOf = ({ places, step }: Measure) => (places.length - 1) * step

export const atStart = (time: number): Progress => ({
  startedAt: time,
  covered: 0,
  coveredAt: time,
  metre: 0,
  seenAt: time,
})

/** In metres a second, as soon as there is enough to tell. */
const paceOf = ({ startedAt, covered, coveredAt }: Progress) =>
  covered > BACK ? Math.min((covered * 1000) / (coveredAt - startedAt), FASTEST_FOR_LONG) : USUAL

/**
 * Somebody is seen somewhere. A course may pass there several times, on its next lap or on the way back: they are where
 * they can have come to since they were last seen, and of that where they would have run to.
 */
export function advance(
  before: Progress,
  { at: now, ...here }: Sighting,
  { places, step }: Measure,
): Progress | 'astray' {
  const far = places.map(place => metresBetween(here, place))
  const passes = far.flatMap((distance, at) =>
    distance < REACHED && distance <= (far[at - 1] ?? Infinity) && distance < (far[at + 1] ?? Infinity)
      ? at * step
      : [],
  )
  if (!passes.length) {
    const ahead = far.slice(Math.round(before.covered / step))
    return ahead.every(distance => distance > ASTRAY) ? 'astray' : before
  }

  const { covered, coveredAt, metre, seen, seenAt } = before
  const seconds = (now - seenAt) / 1000
  const moved = seen ? metresBetween(seen, here) : 0
  const farthest = Math.max(FASTEST * seconds, 1.5 * moved) + TREMBLING
  const usual = seen ? metre + Math.max(paceOf(before) * seconds, moved) : 0
  const within = passes.filter(pass => pass >= metre - farthest && pass <= Math.max(metre, covered) + farthest)
  const nearest = within.sort((a, b) => Math.abs(a - usual) - Math.abs(b - usual))[0]
  if (nearest === undefined) return before

  const sinceCovered = (SPURT * paceOf(before) * (now - coveredAt)) / 1000
  const turned =
    nearest < covered - BACK ? passes.find(pass => pass > covered + BACK && pass < covered + sinceCovered) : undefined
  const length = lengthOf({ places, step })
  const found = turned ?? nearest
  const at = found > length - AT_FINISH ? length : found
  return {
    ...before,
    ...(at > covered && { covered: at, coveredAt: seen ? now : coveredAt }),
    metre: at,
    seen: here,
    seenAt: now,
  }
}
