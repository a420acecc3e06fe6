import { request } from '@/platform/http'
import { config } from './config'
import { take, takeList } from './records'

interface Spot {
  latitude: number
  longitude: number
}

/** Longitude and latitude with a comma between, places with a semicolon. */
const written = (spots: readonly Spot[]) => spots.map(({ longitude, latitude }) => `${longitude},${latitude}`).join(';')

function read(text: unknown): Spot[] {
  const spots = String(text)
    .split(';')
    .map(pair => pair.split(',').map(parseFloat))
  return spots.map(([longitude, latitude]) => ({ longitude, latitude })).filter(spot => spot.longitude && spot.latitude)
}

/** The way by road from the first of some places to the last, as the map service plans it. */
export async function drivingRoute(places: readonly Spot[]) {
  const answer = await request({
    url: config.drivingRoute,
    data: {
      key: config.amapkey || undefined,
      origin: written(places.slice(0, 1)),
      destination: written(places.slice(-1)),
      waypoints: written(places.slice(1, -1)),
    },
  })
  const [path] = takeList(take(answer.data, { paths: [] as { steps: { polyline: string }[] }[] }).paths)
  return takeList(path?.steps ?? []).flatMap(({ polyline }) => read(polyline))
}
