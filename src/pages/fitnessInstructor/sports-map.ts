import type { Point } from '@/ui/maps/geometry'
import type { MapMarker } from '@/ui/maps/map'

/** A kind of places on the sports map. */
export interface Layer {
  title: string
  icon_image: string
  datatype: number
  ball_cid: number
}
export interface LayerGroup {
  title: string
  child_data: Layer[]
}

/** The kind of places that the map shows, and the number of their marker's picture. */
export interface ShownPlaceKind {
  datatype: number
  cid: number
  marker: number
}

/** Event from the sub-window with all layers to the map page, sent when the user picks a layer. */
export const LAYER_PICKED_EVENT = 'popup-page'
export interface PickedLayer {
  title: '获取成功'
  icon_image: ''
  obj: { datatype: number; id: number }
}

/** A place on the map, with what its marker needs. */
export interface Spot {
  id: number
  title: string
  lat: number | string
  lng: number | string
}

/** The details of a place, for its card. Search results have them already. */
export interface SpotRecord extends Spot {
  b_hours: string
  address: string
  /** Distance from the user in metres; undefined if it is unknown. */
  distance?: number | string
  cover?: string
  datatype?: number
}

/** The `datatype` of routes. Places of all other types are venues. */
export const ROUTE_TYPE = 2

/** Distance in whole kilometres, or in tenths if it is less than one. */
export const roughKilometres = (metres: number | string) =>
  Number(metres) < 1000 ? Math.max(Math.floor(Number(metres) / 100), 1) / 10 : Math.floor(Number(metres) / 1000)

const COMMON_ICON = '/static/fitnessInstructor/marks.png'
const isDrawn = (marker: number) => marker >= 1 && marker <= 19 && marker !== 5
const iconOf = (marker: number) => (isDrawn(marker) ? `/static/fitnessInstructor/markers/${marker}.png` : COMMON_ICON)

export const pointOf = ({ lat, lng }: Pick<Spot, 'lat' | 'lng'>): Point => ({
  latitude: Number(lat),
  longitude: Number(lng),
})

/** A place's marker on the map. While the place's card is open, it is larger and shows the name. */
export function markerOf(spot: Spot, isOpen: boolean, marker = 0): MapMarker {
  const size = isOpen ? 40 : 28
  return {
    ...pointOf(spot),
    id: spot.id,
    title: spot.title,
    iconPath: iconOf(marker),
    width: size,
    height: size,
    anchor: { x: 0.5, y: 0.5 },
    callout: isOpen ? spot.title : undefined,
  }
}
