import { addon } from '@/core/api/addon'
import { parseList, parseRecord } from '@/core/api/records'
import { HttpFailure } from '@/platform/http'
import { withoutOutliers, type LatLng, type RaceCourse } from './course'
import type { Race } from './race'

/** Converts degrees to numbers: some servers send them as text, which `+` would join instead of adding. */
const placeOf = ({ lat, lng }: LatLng): LatLng => ({ lat: Number(lat), lng: Number(lng) })

/** Loads the course of a race, and stores it on the phone. Offline, returns the stored course. */
export async function loadRoute(race: Race): Promise<RaceCourse> {
  try {
    const blank: RaceCourse = { all_spot: [], min_spot: [], spot: [] }
    const { all_spot, min_spot, spot } = parseRecord(await addon.getRoute({ batch_id: race.data.batch_id }), blank)
    const route = {
      all_spot: withoutOutliers(parseList(all_spot).map(placeOf)),
      min_spot: withoutOutliers(parseList(min_spot).map(placeOf)),
      // Some spots have a description, but no position yet.
      spot: parseList(spot).filter(({ address }) => Array.isArray(address)),
    }
    if (!route.all_spot.length) return route
    race.write('route', route)
    if (!race.read('spot')) race.write('spot', nameStartAndFinish(route.spot))
    return route
  } catch (error) {
    const known = race.read('route')
    if (!(error instanceof HttpFailure) || !known) throw error
    return known
  }
}

function nameStartAndFinish(spots: RaceCourse['spot']) {
  const names = new Map([
    [spots.at(-1), '终点'],
    [spots[0], '起点'],
  ])
  return spots.map(row => ({ ...row, name: names.get(row) ?? row.name }))
}
