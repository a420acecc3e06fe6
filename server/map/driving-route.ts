import { distance, placeOf, pointOf, roads, type Place } from './ground'
import { nearest } from './places'

/** Returns the route between two places along the one road that passes closest to both. */
export function routeBetween(from: Place, to: Place): Place[] {
  const [start, end] = [pointOf(from), pointOf(to)]
  const routes = roads.map(({ line }) => {
    const [on, off] = [start, end].map(point => nearest([...line.keys()], at => distance(line[at]!, point)))
    const route = line.slice(Math.min(on!, off!), Math.max(on!, off!) + 1)
    return {
      route: on! > off! ? route.reverse() : route,
      beside: distance(line[on!]!, start) + distance(line[off!]!, end),
    }
  })
  const { route } = nearest(routes, ({ beside }) => beside)
  return [from, ...route.map(placeOf), to]
}
