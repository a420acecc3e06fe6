import { markRaw, toRaw } from 'vue'
import { readRecord } from '@/platform/pages'
import type { MapMarker } from '@/ui/maps/map'
import type { Point } from '@/ui/maps/geometry'
import { simplifyForDrawing, MAX_POINTS } from '@/ui/runs/track'

/**
 * Adds a point to the track on the map. The server has all points, so a long track is thinned here. Points are marked
 * as raw, so that Vue doesn't check each of them for changes every second.
 */
export function addPoint(run: { track: Point[] }, point: Point) {
  run.track.push(markRaw(point))
  if (run.track.length > MAX_POINTS) run.track = simplifyForDrawing(toRaw(run.track))
}

/** Markers for the start of a track, and for its end or latest point. */
export function trackMarkers(track: readonly Point[]): MapMarker[] {
  const [first] = track
  const last = track.at(-1)
  if (!first || !last) return []
  return [
    { id: '1', iconPath: '/static/sport/endMap.png', width: 30, height: 30, anchor: { x: 0.5, y: 0.5 }, ...first },
    { id: '2', iconPath: '/static/sport/startMap.png', width: 30, height: 34, ...last },
  ]
}

/** Reads the points of a route from a page's address. Invalid ones are left out. */
export function readRoute(text: string | undefined): Point[] {
  const points = readRecord<Partial<Record<keyof Point, unknown>>[]>(text)
  if (!Array.isArray(points)) return []
  return points
    .map(point => ({ latitude: Number(point?.latitude), longitude: Number(point?.longitude) }))
    .filter(({ latitude, longitude }) => latitude && longitude)
}
