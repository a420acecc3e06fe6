import { CITY, districts, PROVINCE } from '../data/city'
import {
  distance,
  metresBetween,
  mapWords,
  placeOf,
  pointOf,
  roads,
  districtCentres,
  type Place,
  type Point,
} from './ground'

export const nearest = <Thing>(things: readonly Thing[], far: (thing: Thing) => number) =>
  things.reduce((best, thing) => (far(thing) < far(best) ? thing : best))

const isSpot = ({ kind }: (typeof mapWords)[number]) => kind !== 'city' && kind !== 'district'

const districtAt = (point: Point) => nearest(districts, ({ name }) => distance(districtCentres[name]!, point))

/** The address of a place and, if there is one within 250 m, the name of a sight. */
export function describePlace(place: Place) {
  const point = pointOf(place)
  const { name: district, code: adcode } = districtAt(point)
  const named = roads.filter(({ kind }) => kind !== 'path')
  const streets = named.map(({ name, line }) => {
    const at = nearest([...line.keys()], index => distance(line[index]!, point))
    return { name, at, far: distance(line[at]!, point) }
  })
  const { name: street, at } = nearest(streets, ({ far }) => far)
  // House numbers are odd on one side of a street, and even on the other.
  const streetNum = `${at * 2 + (Math.round(point[0] + point[1]) % 2 ? 1 : 2)}号`
  const spot = nearest(mapWords.filter(isSpot), ({ at }) => distance(at, point))
  const name = distance(spot.at, point) < 250 ? spot.name : `${street}${streetNum}`
  return { province: PROVINCE, city: CITY, district, adcode, street, streetNum, name }
}

/** Metres from the phone to a point of the city, or 0 if the phone sends no position. */
export function metresTo(at: Point, { lng, lat }: Partial<Record<'lng' | 'lat', string>>) {
  const place: Place = [Number(lng), Number(lat)]
  return lng && lat && place.every(Number.isFinite) ? Math.round(metresBetween(place, placeOf(at))) : 0
}

/** Finds places whose names contain the text. */
export function findPlaces(words: string) {
  const spots = mapWords.filter(({ kind }) => kind !== 'city').map(({ name, at }) => ({ name, at }))
  const streets = roads.map(({ name, line }) => ({ name, at: line[line.length >> 1]! }))
  return [...spots, ...streets]
    .filter(({ name }, index, all) => name.includes(words) && all.findIndex(other => other.name === name) === index)
    .slice(0, 10)
    .map(({ name, at }) => {
      const { district, adcode, street, streetNum } = describePlace(placeOf(at))
      return {
        name,
        district: PROVINCE + CITY + district,
        adcode,
        address: street + streetNum,
        location: placeOf(at).join(','),
      }
    })
}

const HILLS: { at: Point; high: number; wide: number }[] = [
  { at: [-5350, -4450], high: 412, wide: 1300 },
  { at: [-9150, -1350], high: 236, wide: 800 },
  { at: [-7950, 11500], high: 540, wide: 1700 },
  { at: [4500, -9150], high: 188, wide: 900 },
]

/** Metres above the sea. */
export function altitudeOf(place: Place) {
  const point = pointOf(place)
  // The ground rises to the west, towards the river's spring, by at most 70 m.
  const ground =
    6 + Math.min(Math.max(0, -point[0]) / 900, 70) + 3 * Math.sin(point[0] / 700) * Math.cos(point[1] / 900)
  const hills = HILLS.map(({ at, high, wide }) => high * Math.exp(-((distance(at, point) / wide) ** 2)))
  return Math.round(Math.max(1, ground + hills.reduce((sum, high) => sum + high)))
}
