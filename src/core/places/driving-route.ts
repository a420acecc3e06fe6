import { request } from '@/platform/http'
import { config } from '../config'
import { parseList, parseRecord } from '../api/records'

interface Spot {
  latitude: number
  longitude: number
}

/** Writes places as the map service expects them: "122.1,31.2;122.3,31.4", longitudes first. */
const writeSpots = (spots: readonly Spot[]) =>
  spots.map(({ longitude, latitude }) => `${longitude},${latitude}`).join(';')

function readSpots(text: unknown): Spot[] {
  const spots = String(text)
    .split(';')
    .map(pair => pair.split(',').map(parseFloat))
  return spots.map(([longitude, latitude]) => ({ longitude, latitude })).filter(spot => spot.longitude && spot.latitude)
}

/** Asks the map service for the route by road from the first place to the last, through all places between them. */
export async function drivingRoute(places: readonly Spot[]) {
  const answer = await request({
    url: config.drivingRoute,
    data: {
      key: config.amapkey || undefined,
      origin: writeSpots(places.slice(0, 1)),
      destination: writeSpots(places.slice(-1)),
      waypoints: writeSpots(places.slice(1, -1)),
    },
  })
  const [path] = parseList(parseRecord(answer.data, { paths: [] as { steps: { polyline: string }[] }[] }).paths)
  return parseList(path?.steps ?? []).flatMap(({ polyline }) => readSpots(polyline))
}
