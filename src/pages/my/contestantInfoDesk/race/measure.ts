import type { LatLng } from './course'

/** A course with evenly spaced points, however the servers spaced them. Lengths are in metres. */
export interface MeasuredCourse {
  places: readonly LatLng[]
  step: number
  length: number
  /** Diagonal of the rectangle around the course. */
  extent: number
}

const STEP_M = 10
const MIN_COURSE_M = 100
const METRES_PER_DEGREE = 111_319.5

/**
 * Returns a function that measures the distance from a place, in metres. It is approximate but quick, as each position
 * needs thousands of distances.
 */
export function distanceFrom({ lat, lng }: LatLng) {
  const parallel = METRES_PER_DEGREE * Math.cos((lat * Math.PI) / 180)
  return (to: LatLng) => Math.sqrt(((to.lat - lat) * METRES_PER_DEGREE) ** 2 + ((to.lng - lng) * parallel) ** 2)
}

export function measureCourse(course: readonly LatLng[]): MeasuredCourse | undefined {
  const sums = [0]
  course.slice(1).forEach((place, at) => sums.push(sums[at]! + distanceFrom(course[at]!)(place)))
  const length = sums.at(-1)!
  if (length < MIN_COURSE_M) return undefined
  const count = Math.ceil(length / STEP_M)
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
