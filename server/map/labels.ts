import { distance, mapWords, roads, type Point } from './ground'
import { project } from './shapes'

/** A word on the map. `at` is its middle on a world map whose sides are 1 long. */
export interface Label {
  text: string
  at: Point
  /** In degrees. */
  turn: number
  /** In px. */
  width: number
  size: number
  color: string
  isBold?: boolean
}

const STYLE = {
  city: { size: 19, color: '#0e1c3f', isBold: true, until: 12 },
  district: { size: 15, color: '#3a4868', isBold: true, until: 14 },
  nature: { size: 12, color: '#0c7558', until: 20 },
  water: { size: 13, color: '#1c6fb8', until: 20 },
  spot: { size: 11, color: '#3a4868', until: 20 },
}

const MIN_STREET_ZOOM = 13
const STREET_NAME_GAP_PX = 250

const streets = roads.map(({ name, kind, line }) => ({ name, kind, points: line.map(project) })).reverse()

/**
 * Whether two words are too close to each other. Different words just mustn't touch. A street's name may be repeated,
 * but only at a greater distance.
 */
function areTooClose(a: Label, b: Label, scale: number) {
  const [dx, dy] = [Math.abs(a.at[0] - b.at[0]) * scale, Math.abs(a.at[1] - b.at[1]) * scale]
  if (a.text === b.text && Math.hypot(dx, dy) < 420) return true
  const reach = (a.width + b.width) / 2 + 8
  return dx < reach && dy < (a.turn || b.turn ? reach : 22)
}

/** The angle of a street's name: along the street, but never upside down. */
function turnAt(points: Point[], index: number) {
  const [from, to] = [points[Math.max(index - 4, 0)]!, points[Math.min(index + 3, points.length - 1)]!]
  const angle = (Math.atan2(to[1] - from[1], to[0] - from[0]) * 180) / Math.PI
  return Math.abs(angle) > 90 ? angle - Math.sign(angle) * 180 : angle
}

function layOutLabels(zoom: number, scale: number): Label[] {
  const placed: Label[] = []
  const put = (label: Label) => {
    if (!placed.some(other => areTooClose(label, other, scale))) placed.push(label)
  }

  for (const { name, at, kind, from } of mapWords) {
    const { until, ...style } = STYLE[kind]
    if (zoom >= from && zoom <= until)
      put({ text: name, at: project(at), turn: 0, width: name.length * style.size, ...style })
  }
  if (zoom < MIN_STREET_ZOOM) return placed

  for (const { name, kind, points } of streets) {
    const [size, color] = kind === 'path' ? [11, '#0c7558'] : [12, '#56627f']
    const width = name.length * size
    let room = 0
    for (let i = 1; i < points.length; i++) {
      room += distance(points[i - 1]!, points[i]!) * scale
      if (room < width) continue
      put({ text: name, at: points[i]!, turn: turnAt(points, i), width, size, color })
      room = -STREET_NAME_GAP_PX
    }
  }
  return placed
}

const labelsByZoom = new Map<number, Label[]>()

/**
 * The words of a zoom level. They are laid out for the whole city at once, so that a word that spans several tiles is
 * the same on each tile. Of words that would collide, only the first is drawn.
 */
export function labels(zoom: number, scale: number): Label[] {
  if (!labelsByZoom.has(zoom)) labelsByZoom.set(zoom, layOutLabels(zoom, scale))
  return labelsByZoom.get(zoom)!
}
