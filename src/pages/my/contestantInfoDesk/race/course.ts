/** A point of the course, in degrees. Positions and courses are both in GCJ-02. */
export interface Place {
  lat: number
  lng: number
}

/** A spot on the course with something to tell. */
export interface RaceSpot {
  id: number | string
  name: string
  address: [lat: number, lng: number]
  /** Said aloud there. */
  content?: string | null
  image: string
}

/** As the servers describe it. */
export interface Route {
  /** Fine points: what was covered is measured along them. */
  all_spot: Place[]
  /** Coarse points: these are drawn. */
  min_spot: Place[]
  spot: RaceSpot[]
}

/** In kilometres. Maps reckon with the mean radius, the race with that of the equator. */
const EQUATOR = 6378.137
export const EARTH_RADIUS_KM = 6371

const AT_SPOT = 0.1
const ON_COURSE = 0.05
/** No course goes so far from its middle. */
const ELSEWHERE = 100

/** So fast nobody runs a whole race. Until then, its far end is taken for the start that lies beside it. */
const TOO_FAST = 0.6
const FAR_END = 0.9

const radians = (degrees: number | string) => (Number(degrees) * Math.PI) / 180

/** In kilometres, to a tenth of a metre. */
export function getDistance(
  lat1: number | string,
  lng1: number | string,
  lat2: number | string,
  lng2: number | string,
  radius = EQUATOR,
) {
  const [from, to] = [radians(lat1), radians(lat2)]
  const across = Math.sin((from - to) / 2) ** 2
  const along = Math.cos(from) * Math.cos(to) * Math.sin((radians(lng1) - radians(lng2)) / 2) ** 2
  return Math.round(2 * Math.asin(Math.sqrt(across + along)) * radius * 10_000) / 10_000
}

const between = (from: Place, to: Place, radius?: number) => getDistance(from.lat, from.lng, to.lat, to.lng, radius)
const placeOf = ({ address: [lat, lng] }: RaceSpot): Place => ({ lat: Number(lat), lng: Number(lng) })

/** Leaves out what was mistyped, and what a receiver noted that had lost its place: that is 0, 0. */
export function withoutStrays(places: readonly Place[]) {
  const middle = (name: keyof Place) => Float64Array.from(places, place => place[name]).sort()[places.length >> 1]!
  const [lat, lng] = [middle('lat'), middle('lng')]
  return places.filter(place => between({ lat, lng }, place) < ELSEWHERE)
}

/** Of those that are equally near, the first. */
function nearest(here: Place, places: readonly Place[], radius?: number) {
  const found = { at: -1, far: Infinity }
  places.forEach((place, at) => {
    const far = between(here, place, radius)
    if (far < found.far) Object.assign(found, { at, far })
  })
  return found
}

/** The spot whose weather is the runner's. */
export function nearestSpot(here: Place, spots: readonly RaceSpot[], within = Infinity, radius?: number) {
  const { at, far } = nearest(here, spots.map(placeOf), radius)
  return far <= within ? spots[at] : undefined
}

/** Which spot is to be told of here, by its place in the list; -1 for none. */
export function spotToTell(
  here: Place,
  spots: readonly RaceSpot[],
  { covered, matchDist, minutes }: Record<'covered' | 'matchDist' | 'minutes', number>,
) {
  const { at, far } = nearest(here, spots.map(placeOf))
  const spot = spots[at]
  const isFarEnd = minutes <= matchDist / TOO_FAST && at / spots.length >= FAR_END
  if (!spot?.content || far > AT_SPOT || isFarEnd) return -1
  const part = covered / matchDist
  // Where start and finish lie side by side, each has its half of the race.
  if ((spot.name === '起点' && part >= 0.5) || (spot.name === '终点' && part <= 0.5)) return -1
  return at
}

/** Where the runner stands on the drawn line, if they are on the course. */
export function onLine(here: Place, { all_spot: fine, min_spot: coarse }: Pick<Route, 'all_spot' | 'min_spot'>): Place {
  const { at, far } = nearest(here, fine, EARTH_RADIUS_KM)
  if (far > ON_COURSE) return here
  const spot = fine[at]!
  const distances = coarse.map(place => between(spot, place, EARTH_RADIUS_KM))
  const [first, second] = [...distances].sort((a, b) => a - b)
  if (first === undefined || second === undefined) return spot
  const [from, to] = [coarse[distances.indexOf(first)]!, coarse[distances.indexOf(second)]!]
  if (from.lng === to.lng) return { lat: spot.lat, lng: from.lng }
  const slope = (from.lat - to.lat) / (from.lng - to.lng)
  const height = from.lat - slope * from.lng
  const lng = (spot.lng + slope * spot.lat - slope * height) / (slope ** 2 + 1)
  return { lat: slope * lng + height, lng }
}
