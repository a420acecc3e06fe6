import { addon } from '@/core/api/addon'
import { take, takeList } from '@/core/records'
import { HttpFailure } from '@/platform/http'
import { withoutStrays, type Place, type Route } from './course'
import type { Race } from './race'

/** Servers also send degrees as text, which would be joined where they are added up. */
const placeOf = ({ lat, lng }: Place): Place => ({ lat: Number(lat), lng: Number(lng) })

/** The course of a race. The phone keeps it: a race goes on where no network reaches. */
export async function loadRoute(race: Race): Promise<Route> {
  try {
    const blank: Route = { all_spot: [], min_spot: [], spot: [] }
    const { all_spot, min_spot, spot } = take(await addon.getRoute({ batch_id: race.data.batch_id }), blank)
    const route = {
      all_spot: withoutStrays(takeList(all_spot).map(placeOf)),
      min_spot: withoutStrays(takeList(min_spot).map(placeOf)),
      // Some are described before they have a place.
      spot: takeList(spot).filter(({ address }) => Array.isArray(address)),
    }
    if (!route.all_spot.length) return route
    race.write('route', route)
    if (!race.read('spot')) race.write('spot', toTell(route.spot))
    return route
  } catch (error) {
    const known = race.read('route')
    if (!(error instanceof HttpFailure) || !known) throw error
    return known
  }
}

function toTell(spots: Route['spot']) {
  const names = new Map([
    [spots.at(-1), '终点'],
    [spots[0], '起点'],
  ])
  return spots.map(row => ({ ...row, name: names.get(row) ?? row.name }))
}
