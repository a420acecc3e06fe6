import type { MapLine, MapMarker } from '@/ui/maps/map'
import type { Point } from '@/ui/maps/geometry'

/** Lines for the map: the route, if there is one, in grey, and the runner's own track in blue. */
export const matchLines = (stretches: readonly (readonly Point[])[], route: readonly Point[] = []): MapLine[] => [
  ...(route.length ? [{ points: route, color: '#999999', width: 8 }] : []),
  ...stretches.map(points => ({ points, color: '#009DFF', width: 8 })),
]

const pin = (id: string, iconPath: string, point?: Point): MapMarker[] =>
  point ? [{ id, iconPath, width: 30, height: 34, latitude: point.latitude, longitude: point.longitude }] : []

/** Markers for the start and end of the runner's track and, if there is one, of the route. */
export function matchMarkers(
  stretches: readonly (readonly Point[])[],
  route: readonly Point[] = [],
  /** Whether the run still goes on: its latest point is then where the runner is. */
  isLive = false,
): MapMarker[] {
  const filled = stretches.filter(({ length }) => length)
  const first = filled[0]?.[0]
  const last = filled.at(-1)?.at(-1)
  const here = pin('4', '/static/sport/endMap.png', last).map(marker => ({
    ...marker,
    height: 30,
    anchor: { x: 0.5, y: 0.5 },
  }))
  if (!route.length)
    return [
      ...pin('1', '/static/sport/startImg.png', first),
      ...(isLive ? here : pin('2', '/static/sport/endImg.png', last)),
    ]
  return [
    ...pin('1', '/static/sport/startImg.png', route[0]),
    ...pin('2', '/static/sport/endImg.png', route.at(-1)),
    ...pin('3', '/static/onlineMarathon/sports/target_start.png', first),
    ...(isLive ? here : pin('4', '/static/onlineMarathon/sports/target_end.png', last)),
  ]
}
