import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { parseRecord } from '@/core/api/records'
import { withoutUnknownDistance } from '@/ui/maps/current-position'
import { withRows } from '@/ui/lists/paged-list'
import type { Point } from '@/ui/maps/geometry'

/** A route in a list. */
export interface RouteRow {
  id: number
  title: string
  cover: string
  /** Distance from the user in metres; undefined if it is unknown. */
  distance?: number
  km: number
  /** Number of people who have used the route. */
  join_sports: number
  /** 0 to 5. */
  difficulty: number
}

/** The place from which distances to routes are measured, if it is known. */
export type DistanceOrigin = Partial<Record<'lng' | 'lat', string | number>>

export async function fetchRoutes(fields: DistanceOrigin & { page: number; tabtype: number | ''; keyword?: string }) {
  return withRows(await v1.SportsLine<Paged<RouteRow>>(fields), withoutUnknownDistance(fields))
}

const blank = {
  title: '',
  join_sports: 0,
  km: 0,
  difficulty: 0,
  score: 0,
  distance: 0,
  address: '',
  lat: 0,
  lng: 0,
  author: '',
  hear_partirat: '',
  createtime: '',
  /** Percentages of the route's users who run (`pruns`), walk (`ponfoot`) and ride (`pride`). */
  pruns: 0,
  ponfoot: 0,
  pride: 0,
  /** The first element has the line of the route as JSON: pairs of longitude and latitude. */
  points: [] as { cdata?: string }[],
  photo_images: [] as string[],
  recommend: '',
  line_type: '',
  road_type: '',
  sevice_facilities: '',
  night_run: '',
}
export type RouteRecord = typeof blank

export const fetchRoute = async (id: string | number = '', { lng = '', lat = '' }: DistanceOrigin = {}) =>
  parseRecord(await v1.Linedetail({ id, lng, lat }), blank)

/** Returns undefined if the place is unknown. `Number('')` would be 0, and so a place in the sea. */
export const pointOf = ({ lng, lat }: DistanceOrigin): Point | undefined =>
  lng && lat ? { longitude: Number(lng), latitude: Number(lat) } : undefined
