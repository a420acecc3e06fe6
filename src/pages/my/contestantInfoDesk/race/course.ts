/** A point of the course, in degrees. Positions and courses are both in GCJ-02. */
export interface LatLng {
  lat: number
  lng: number
}

/** A spot on the course, such as a bridge. */
export interface RaceSpot {
  id: number | string
  name: string
  address: [lat: number, lng: number]
  /** Text that is read aloud at the spot. */
  content?: string | null
  image: string
}

/** The course of a race, as the servers send it. */
export interface RaceCourse {
  /** Closely spaced points, to measure the distance with. */
  all_spot: LatLng[]
  /** Widely spaced points, to draw the line with. */
  min_spot: LatLng[]
  spot: RaceSpot[]
}

/** For distances in a race. Maps use the mean radius instead. */
const EQUATOR_RADIUS_KM = 6378.137
export const EARTH_RADIUS_KM = 6371

const AT_SPOT_KM = 0.1
const ON_COURSE_KM = 0.05
/** Points that are further than this from the middle of the course are errors. */
const MAX_FROM_MIDDLE_KM = 100

/** Nobody runs a whole race faster. */
const MAX_KM_PER_MINUTE = 0.6
/**
 * Spots after this share of the list lie near the finish, which may be beside the start. So they aren't announced until
 * a runner can have run the whole race.
 */
const LAST_SPOTS_SHARE = 0.9

const radians = (degrees: number | string) => (Number(degrees) * Math.PI) / 180

/** Returns the distance in kilometres, rounded to a tenth of a metre. */
export function getDistance(
  lat1: number | string,
  lng1: number | string,
  lat2: number | string,
  lng2: number | string,
  radius = EQUATOR_RADIUS_KM,
) {
  const [from, to] = [radians(lat1), radians(lat2)]
  const across = Math.sin((from - to) / 2) ** 2
  const along = Math.cos(from) * Math.cos(to) * Math.sin((radians(lng1) - radians(lng2)) / 2) ** 2
  return Math.round(2 * Math.asin(Math.sqrt(across + along)) * radius * 10_000) / 10_000
}

const distanceBetween = (from: LatLng, to: LatLng, radius?: number) =>
  getDistance(from.lat, from.lng, to.lat, to.lng, radius)
const placeOf = ({ address: [lat, lng] }: RaceSpot): LatLng => ({ lat: Number(lat), lng: Number(lng) })

/** Removes wrong points of a course: mistyped ones, and the 0, 0 that a receiver without a signal recorded. */
export function withoutOutliers(places: readonly LatLng[]) {
  const middle = (name: keyof LatLng) => Float64Array.from(places, place => place[name]).sort()[places.length >> 1]!
  const [lat, lng] = [middle('lat'), middle('lng')]
  return places.filter(place => distanceBetween({ lat, lng }, place) < MAX_FROM_MIDDLE_KM)
}

/** Index and distance (km) of the nearest place; the first, if several are equally near. */
function nearest(here: LatLng, places: readonly LatLng[], radius?: number) {
  const found = { at: -1, far: Infinity }
  places.forEach((place, at) => {
    const far = distanceBetween(here, place, radius)
    if (far < found.far) Object.assign(found, { at, far })
  })
  return found
}

/** Returns the nearest spot, to show its weather; undefined if it is further away than `within` (km). */
export function nearestSpot(here: LatLng, spots: readonly RaceSpot[], within = Infinity, radius?: number) {
  const { at, far } = nearest(here, spots.map(placeOf), radius)
  return far <= within ? spots[at] : undefined
}

/** Index of the spot whose text is to be read aloud here; -1 for none. */
export function spotIndexToTell(
  here: LatLng,
  spots: readonly RaceSpot[],
  { covered, matchDist, minutes }: Record<'covered' | 'matchDist' | 'minutes', number>,
) {
  const { at, far } = nearest(here, spots.map(placeOf))
  const spot = spots[at]
  const isFarEnd = minutes <= matchDist / MAX_KM_PER_MINUTE && at / spots.length >= LAST_SPOTS_SHARE
  if (!spot?.content || far > AT_SPOT_KM || isFarEnd) return -1
  const part = covered / matchDist
  // Start and finish may be side by side: the start is announced only in the first half of the race, the finish in the
  // second.
  if ((spot.name === '起点' && part >= 0.5) || (spot.name === '终点' && part <= 0.5)) return -1
  return at
}

/** Moves the runner's position onto the drawn line, if they are on the course. */
export function snapToCourse(
  here: LatLng,
  { all_spot: fine, min_spot: coarse }: Pick<RaceCourse, 'all_spot' | 'min_spot'>,
): LatLng {
  const { at, far } = nearest(here, fine, EARTH_RADIUS_KM)
  if (far > ON_COURSE_KM) return here
  const spot = fine[at]!
  const distances = coarse.map(place => distanceBetween(spot, place, EARTH_RADIUS_KM))
  const [first, second] = [...distances].sort((a, b) => a - b)
  if (first === undefined || second === undefined) return spot
  const [from, to] = [coarse[distances.indexOf(first)]!, coarse[distances.indexOf(second)]!]
  if (from.lng === to.lng) return { lat: spot.lat, lng: from.lng }
  const slope = (from.lat - to.lat) / (from.lng - to.lng)
  const height = from.lat - slope * from.lng
  const lng = (spot.lng + slope * spot.lat - slope * height) / (slope ** 2 + 1)
  return { lat: slope * lng + height, lng }
}
