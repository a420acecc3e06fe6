import { getDistance, type Place } from './course'

/** A course as a runner meets it: a place every few metres, however its servers spaced it. */
export interface Measure {
  places: readonly Place[]
  /** Between two of its places, in metres. */
  step: number
}

/** `heardAt` tells a new place from one that is only told again, as to a page that begins to listen. */
export type Sighting = Place & { at: number; heardAt: number }

/** How far somebody is along a course. Metres count from its start, times are in ms. */
export interface Progress {
  startedAt: number
  /** The farthest that they have been, and since when. */
  covered: number
  coveredAt: number
  /** Where they are: who goes back for a lost glove is behind that. */
  metre: number
  seen?: Omit<Sighting, 'at'>
  seenAt: number
}

const STEP = 10
/** These are in metres. */
const REACHED = 40
const ASTRAY = 200
const AT_FINISH = 30
/** So far beyond the finish are the medals, the bags and the tea. */
const PAST_FINISH = 300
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
 * Where somebody is on a course that may pass here several times, on its next lap or on the way back: where they can have
 * come to since they were last seen, and of that where they would have run to.
 */
function metreOf(before: Progress, passes: readonly number[], moved: number, now: number) {
  const { covered, coveredAt, metre, seen, seenAt } = before
  const seconds = (now - seenAt) / 1000
  const pace = paceOf(before)
  const farthest = Math.max(FASTEST * seconds, 1.5 * moved) + TREMBLING
  const way = seen ? Math.max(pace * seconds, moved) : 0
  const within = passes.filter(pass => pass >= metre - farthest && pass <= Math.max(metre, covered) + farthest)
  const missed = (pass: number) => Math.abs(pass - metre - way)
  const likely = [...within].sort((a, b) => missed(a) - missed(b))[0]
  if (likely === undefined) return undefined

  // Nobody is so slow for so long: they have rested.
  if (likely > metre + BACK && likely < metre + way / 4) return within.find(pass => pass > metre - TREMBLING)
  if (likely >= covered - BACK) return likely
  const farthestSince = covered + (SPURT * pace * (now - coveredAt)) / 1000
  return passes.find(pass => pass > covered + BACK && pass < farthestSince) ?? likely
}

/** Somebody is seen somewhere. */
export function advance(before: Progress, sighting: Sighting, course: Measure): Progress | 'astray' {
  const { at: now, ...here } = sighting
  const { places, step } = course
  const { covered, seen } = before
  if (seen?.heardAt === here.heardAt) return before
  const far = places.map(place => metresBetween(here, place))
  const isPass = (distance: number, at: number) =>
    distance < REACHED && distance <= (far[at - 1] ?? Infinity) && distance < (far[at + 1] ?? Infinity)
  const passes = far.flatMap((distance, at) => (isPass(distance, at) ? at * step : []))
  const length = lengthOf(course)
  if (!passes.length) {
    // A phone that was dark at the finish finds its runner behind it, where the course doesn't go.
    const isPast = !!seen && far.at(-1)! < PAST_FINISH && far.every(distance => distance > far.at(-1)! - 1)
    const there = isPast && advance(before, { ...sighting, ...places.at(-1)! }, course)
    if (there && there !== 'astray' && there.covered === length) return there
    const ahead = far.slice(Math.round(covered / step))
    return ahead.every(distance => distance > ASTRAY) ? 'astray' : before
  }
  const found = metreOf(before, passes, seen ? metresBetween(seen, here) : 0, now)
  if (found === undefined) return before

  const metre = found > length - AT_FINISH ? length : found
  const isAhead = metre > covered
  return {
    ...before,
    ...(isAhead && { covered: metre, ...(seen && { coveredAt: now }) }),
    metre,
    seen: here,
    seenAt: now,
  }
}
