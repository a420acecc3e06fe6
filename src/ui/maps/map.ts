import * as L from 'leaflet'
import 'leaflet/dist/leaflet.css'
import { config } from '@/core/config'
import type { Point } from './geometry'
import { createLines, type MapLine } from './map-lines'
import { createMarkers, type MapMarker } from './map-markers'

export type { MapLine, MapMarker }

export interface MapCircle extends Point {
  /** In metres. */
  radius: number
  color?: string
  fillColor?: string
}

const MIN_ZOOM = 3
const MAX_ZOOM = 18
const placeOf = ({ latitude, longitude }: Point): L.LatLngTuple => [latitude, longitude]

export type CityMap = ReturnType<typeof createMap>

/** A map in an element. Points and tiles are both in GCJ-02, so nothing is converted. */
export function createMap(
  element: HTMLElement,
  centre: Point,
  zoom: number,
  told: { marker(id: MapMarker['id']): void; tap(point: Point): void; moved(centre: Point): void },
) {
  const map = L.map(element, { zoomControl: false, attributionControl: false, minZoom: MIN_ZOOM, maxZoom: MAX_ZOOM })
  map.setView(placeOf(centre), Math.min(zoom, MAX_ZOOM))
  const renderer = L.canvas({ padding: 0.1 })
  L.tileLayer(config.mapTiles, { maxZoom: MAX_ZOOM }).addTo(map)
  const circleLayer = L.layerGroup().addTo(map)
  const selfLayer = L.layerGroup().addTo(map)
  const markers = createMarkers(map)
  const lines = createLines(map, renderer)
  const resized = new ResizeObserver(() => map.invalidateSize({ animate: false }))
  resized.observe(element)
  let isZooming = false
  map.on('zoomanim', () => (isZooming = true))
  map.on('zoomend', () => (isZooming = false))

  map.on('click', ({ latlng, containerPoint }) => {
    const id = markers.at(containerPoint)
    if (id === undefined) told.tap({ latitude: latlng.lat, longitude: latlng.lng })
    else told.marker(id)
  })
  map.on('moveend', () => {
    const { lat, lng } = map.getCenter()
    told.moved({ latitude: lat, longitude: lng })
  })

  function remove() {
    map.remove()
    // The renderer may still draw a frame that was requested earlier: give it a canvas that nobody sees.
    const nowhere = document.createElement('canvas')
    Object.assign(renderer, { _container: nowhere, _ctx: nowhere.getContext('2d') })
  }

  return {
    look: (centre: Point) => void map.panTo(placeOf(centre)),
    /** Moves and zooms the map so that all points are visible. */
    frame(points: readonly Point[]) {
      if (points.length) map.fitBounds(L.latLngBounds(points.map(placeOf)), { padding: [40, 40], maxZoom: 17 })
    },
    showLines: lines.show,
    showCircles(circles: readonly MapCircle[]) {
      circleLayer.clearLayers()
      for (const { radius, color = '#428ffc', fillColor = '#428ffc33', ...point } of circles)
        L.circle(placeOf(point), { renderer, radius, color, weight: 1, fillColor, fillOpacity: 1 }).addTo(circleLayer)
    },
    showMarkers: markers.show,
    /** Marks the phone's position, with a circle for its accuracy in metres. */
    showSelf(point: Point, accuracy: number) {
      const at = placeOf(point)
      selfLayer.clearLayers()
      L.circle(at, {
        radius: accuracy,
        stroke: false,
        fillColor: '#428ffc',
        fillOpacity: 0.15,
        interactive: false,
      }).addTo(selfLayer)
      L.circleMarker(at, {
        radius: 8,
        color: '#fff',
        weight: 3,
        fillColor: '#165fe8',
        fillOpacity: 1,
        interactive: false,
      }).addTo(selfLayer)
    },
    close() {
      resized.disconnect()
      // A map must not be removed while it zooms: wait until the zoom has ended.
      if (isZooming) map.once('moveend', remove)
      else remove()
    },
  }
}
