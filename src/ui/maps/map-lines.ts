import * as L from 'leaflet'
import { arrows, visiblePart, type VisibleArea } from '@/ui/runs/track'
import type { Point } from './geometry'

export interface MapLine {
  points: readonly Point[]
  color?: string
  borderColor?: string
  /** In px. */
  width?: number
  /** Shows which way the line leads. */
  arrowLine?: boolean
}

/** Draws lines, but only the parts that are in view. So they are drawn again whenever the map has moved. */
export function createLines(map: L.Map, renderer: L.Renderer) {
  const layer = L.layerGroup().addTo(map)
  let lines: readonly MapLine[] = []
  map.on('moveend', drawAll)

  function view(): VisibleArea {
    const bounds = map.getBounds().pad(0.1)
    return {
      south: bounds.getSouth(),
      west: bounds.getWest(),
      north: bounds.getNorth(),
      east: bounds.getEast(),
      dot: 360 / 256 / 2 ** map.getZoom(),
    }
  }

  function draw(stretches: L.LatLngTuple[][], color: string, weight: number) {
    L.polyline(stretches, { renderer, color, weight, smoothFactor: 0, interactive: false }).addTo(layer)
  }

  function drawAll() {
    const seen = view()
    layer.clearLayers()
    for (const { points, color = '#009DFF', borderColor = color, width = 6, arrowLine } of lines) {
      const stretches = visiblePart(points, seen)
      if (borderColor !== color) draw(stretches, borderColor, width + 4)
      draw(stretches, color, width)
      if (arrowLine) draw(arrows(stretches, seen.dot), '#ffffff', 2)
    }
  }

  return {
    show(next: readonly MapLine[]) {
      lines = next
      drawAll()
    },
  }
}
