import * as L from 'leaflet'
import type { Point } from './geometry'

export interface MapMarker extends Point {
  id: number | string
  iconPath: string
  width: number
  height: number
  /** Which part of the picture lies on the point, from 0 to 1. The default is the middle of its lower edge. */
  anchor?: { x: number; y: number }
  /** Text in a bubble above the marker. */
  callout?: string
  /** Describes the marker for users who can't see the picture. */
  title?: string
}

/** A tap counts for a marker if it is within this distance of its middle. */
const TAP_RADIUS_PX = 22

/**
 * Draws all markers on one sheet that moves with the map, so that hundreds of them are as fast as one. While the map is
 * zoomed, the sheet is stretched; after that, each marker gets its new place.
 */
export function createMarkers(map: L.Map) {
  const sheet = L.DomUtil.create('div', 'map-markers leaflet-zoom-animated', map.getPane('markerPane'))
  /** The place on the map where the corner of the sheet lies. */
  const corner = map.getCenter()
  const elements = new Map<
    MapMarker['id'],
    { marker: MapMarker; element: HTMLElement; look: string; middle: L.Point }
  >()
  let zoom = NaN
  let base = L.point(0, 0)

  const stretch = (corner: L.Point, to: number) => L.DomUtil.setTransform(sheet, corner, map.getZoomScale(to, zoom))

  function lay() {
    if (zoom !== map.getZoom()) {
      zoom = map.getZoom()
      base = map.project(corner, zoom)
      for (const { marker } of elements.values()) put(marker)
    }
    stretch(map.latLngToLayerPoint(corner), zoom)
  }

  function put(marker: MapMarker) {
    const { id, latitude, longitude, iconPath, width, height, anchor = { x: 0.5, y: 1 }, callout } = marker
    const known = elements.get(id)
    const element = known?.element ?? L.DomUtil.create('div', '', sheet)
    const look = [iconPath, width, height, callout].join()
    if (known?.look !== look) draw(element, marker)
    const { x, y } = map.project([latitude, longitude], zoom).subtract(base)
    const [left, top] = [x - width * anchor.x, y - height * anchor.y]
    element.style.left = `${left}px`
    element.style.top = `${top}px`
    elements.set(id, { marker, element, look, middle: L.point(left + width / 2, top + height / 2) })
  }

  map.on('moveend viewreset', lay)
  map.on('zoom', () => stretch(map.latLngToLayerPoint(corner), map.getZoom()))
  map.on('zoomanim', ({ center, zoom: to }: L.ZoomAnimEvent) => {
    const moved = L.DomUtil.getPosition(map.getPane('mapPane')!)
    const origin = map.project(center, to).subtract(map.getSize().divideBy(2)).add(moved)
    stretch(map.project(corner, to).subtract(origin), to)
  })
  lay()

  return {
    show(markers: readonly MapMarker[]) {
      const ids = new Set(markers.map(({ id }) => id))
      for (const [id, { element }] of elements) if (!ids.has(id) && elements.delete(id)) element.remove()
      markers.forEach(put)
    },
    /** Returns the id of the marker at a tap: if several are close together, the nearest. */
    at(finger: L.Point): MapMarker['id'] | undefined {
      const onSheet = finger.subtract(map.latLngToContainerPoint(corner))
      const near = [...elements.values()]
        .map(({ marker, middle }) => ({ id: marker.id, far: middle.distanceTo(onSheet) }))
        .filter(({ far }) => far < TAP_RADIUS_PX)
      return near.sort((a, b) => a.far - b.far)[0]?.id
    },
  }
}

/** Draws a marker. Its texts may come from other users, so they are never inserted as HTML. */
function draw(element: HTMLElement, { iconPath, width, height, callout, title }: MapMarker) {
  const icon = new Image(width, height)
  icon.src = iconPath
  icon.alt = title ?? ''
  icon.draggable = false
  element.replaceChildren(icon)
  element.classList.toggle('named', !!callout)
  if (callout) L.DomUtil.create('span', '', element).textContent = callout
}
