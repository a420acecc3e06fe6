import { distance, placeOf, pointOf, roads, type Place } from './ground'
import { nearest } from './places'

/** Returns the way between two places along the one road that passes closest to both. */
export function routeBetween(from: Place, to: Place): Place[] {
  const [start, end] = [pointOf(from), pointOf(to)]
  const ways = roads.map(({ line }) => {
    const [on, off] = [start, end].map(point => nearest([...line.keys()], at => distance(line[at]!, point)))
    const way = line.slice(Math.min(on!, off!), Math.max(on!, off!) + 1)
    return { way: on! > off! ? way.reverse() : way, beside: distance(line[on!]!, start) + distance(line[off!]!, end) }
  })
  const { way } = nearest(ways, ({ beside }) => beside)
  return [from, ...way.map(placeOf), to]
}
