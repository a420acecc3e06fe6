import type { Place } from './course'

/** A course as a runner meets it: a place every few metres, however its servers spaced it. These are in metres. */
export interface Measure {
  places: readonly Place[]
  step: number
  length: number
  /** From corner to corner. */
  extent: number
}

const STEP = 10
/** What is shorter is no course. */
const SHORTEST = 100
/** So many metres are a degree of latitude. */
const DEGREE = 111_319.5

/** In metres; quick, as each sighting asks for thousands. */
export function distanceFrom({ lat, lng }: Place) {
  const parallel = DEGREE * Math.cos((lat * Math.PI) / 180)
  return (to: Place) => Math.sqrt(((to.lat - lat) * DEGREE) ** 2 + ((to.lng - lng) * parallel) ** 2)
}

export function measure(course: readonly Place[]): Measure | undefined {
  const sums = [0]
  course.slice(1).forEach((place, at) => sums.push(sums[at]! + distanceFrom(course[at]!)(place)))
  const length = sums.at(-1)!
  if (length < SHORTEST) return undefined
  const count = Math.ceil(length / STEP)
  const step = length / count
  let next = 1
  const places = Array.from({ length: count + 1 }, (_, index) => {
    while (next < course.length - 1 && sums[next]! < index * step) next++
    const [from, to] = [course[next - 1]!, course[next]!]
    const part = Math.min((index * step - sums[next - 1]!) / (sums[next]! - sums[next - 1]! || 1), 1)
    return { lat: from.lat + (to.lat - from.lat) * part, lng: from.lng + (to.lng - from.lng) * part }
  })
  const [lats, lngs] = [places.map(({ lat }) => lat), places.map(({ lng }) => lng)]
  const corner = { lat: Math.min(...lats), lng: Math.min(...lngs) }
  const extent = distanceFrom(corner)({ lat: Math.max(...lats), lng: Math.max(...lngs) })
  return { places, step, length, extent }
}
