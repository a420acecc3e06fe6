import { parseList } from '../api/records'

/** A run as older versions of the app stored it, with the lines on its map. They could store only one run. */
interface OlderRun {
  match_id: string | number
  catetype: number
  polyline: { points: Place[] }[]
  distance: number
  time: number
  steps: number | ''
  lastTimestamp: number | ''
  passedPoints?: unknown[]
}
interface Place {
  latitude: number
  longitude: number
  /** In Unix seconds, on some phones in ms. */
  timestamp?: number
  timeStamp?: number
}
const secondsOf = ({ timestamp, timeStamp }: Place) => {
  const time = Number(timestamp ?? timeStamp) || 0
  return time > 1e11 ? time / 1000 : time
}

/**
 * Converts a run that an older version of the app has stored. If the run follows a route, its line on the map has only
 * some of the positions, and `places` has all.
 */
export function readLegacyRun(kept: object, places: unknown) {
  const { match_id, polyline, passedPoints, ...older } = kept as OlderRun
  const isRoute = Number(older.catetype) === 1
  const lines = parseList(polyline, { points: [] as Place[] }).map(({ points }) => points)
  // If the run follows a route, the first line is that route.
  const stretches = isRoute ? [Array.isArray(places) && places.length ? (places as Place[]) : (lines[1] ?? [])] : lines

  let at = 0
  const fixes = stretches.flatMap(stretch =>
    stretch.map((place, index) => {
      const time = secondsOf(place)
      if (index) at += Math.max(0, time - secondsOf(stretch[index - 1]))
      const fix = { latitude: Number(place.latitude), longitude: Number(place.longitude), time: Math.floor(time), at }
      return index ? fix : { ...fix, starts: true as const }
    }),
  )
  const [distance, time, steps, lastTimestamp] = [older.distance, older.time, older.steps, older.lastTimestamp].map(
    figure => Number(figure) || 0,
  )
  const figures = { distance, time, steps, lastTimestamp, ncount: passedPoints?.length ?? 0 }
  return { match_id: String(match_id), isRoute, figures, fixes }
}
