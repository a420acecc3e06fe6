import { markRaw, toRaw } from 'vue'
import { readRecord } from '@/platform/pages'
import type { MapMarker } from '@/ui/maps/map'
import type { Point } from '@/ui/maps/geometry'
import { forDrawing, MAX_POINTS } from '@/ui/runs/track'

/**
 * The server has every point; this track is for drawing, so it is thinned whenever it has grown long. Points never
 * change: whoever watches the run for changes need not look into each of them every second.
 */
export function addPoint(run: { track: Point[] }, point: Point) {
  run.track.push(markRaw(point))
  if (run.track.length > MAX_POINTS) run.track = forDrawing(toRaw(run.track))
}

/** Where a way begins and where it ends, or has got to. */
export function trackMarkers(track: readonly Point[]): MapMarker[] {
  const [first] = track
  const last = track.at(-1)
  if (!first || !last) return []
  return [
    { id: '1', iconPath: '/static/sport/endMap.png', width: 30, height: 30, anchor: { x: 0.5, y: 0.5 }, ...first },
    { id: '2', iconPath: '/static/sport/startMap.png', width: 30, height: 34, ...last },
  ]
}

/** The points of a route that came with an address; what is no place is left out. */
export function readRoute(text: string | undefined): Point[] {
  const points = readRecord<Partial<Record<keyof Point, unknown>>[]>(text)
  if (!Array.isArray(points)) return []
  return points
    .map(point => ({ latitude: Number(point?.latitude), longitude: Number(point?.longitude) }))
    .filter(({ latitude, longitude }) => latitude && longitude)
}
