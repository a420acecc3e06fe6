import { areas, distance, names, placeOf, roads, type Area, type Point, type Road } from './ground'

/** A line on the whole world's map, whose sides are 1 long, and the box around it. */
interface Shape {
  points: Point[]
  box: [left: number, top: number, right: number, bottom: number]
}

const project = (point: Point): Point => {
  const [longitude, latitude] = placeOf(point)
  const sine = Math.sin((latitude * Math.PI) / 180)
  return [longitude / 360 + 0.5, 0.5 - Math.log((1 + sine) / (1 - sine)) / (4 * Math.PI)]
}

function shape(line: readonly Point[]): Shape {
  const points = line.map(project)
  const [xs, ys] = [points.map(([x]) => x), points.map(([, y]) => y)]
  return { points, box: [Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys)] }
}

/** Looks thrown, and is the same for the same block. */
const chance = (column: number, row: number) => {
  const wave = Math.sin(column * 127.1 + row * 311.7) * 43758.5453
  return wave - Math.floor(wave)
}

const [WIDE, DEEP] = [190, 140]

/** A quarter in blocks, in metres: the nameless streets between them, houses, and here and there a garden. */
function blocks(outline: Point[], angle: number) {
  const [cos, sin] = [Math.cos(angle), Math.sin(angle)]
  const back = ([x, y]: Point): Point => [x * cos - y * sin, y * cos + x * sin]
  const turned = outline.map(([x, y]): Point => [x * cos + y * sin, y * cos - x * sin])
  const holds = ([x, y]: Point) =>
    turned.filter(([ax, ay], i) => {
      const [bx, by] = turned.at(i - 1)!
      return ay > y !== by > y && x < ax + ((y - ay) / (by - ay)) * (bx - ax)
    }).length %
      2 ===
    1
  const reach = (axis: 0 | 1, size: number) => {
    const values = turned.map(point => point[axis])
    return [Math.floor(Math.min(...values) / size), Math.ceil(Math.max(...values) / size)] as const
  }
  const [[left, right], [bottom, top]] = [reach(0, WIDE), reach(1, DEEP)]

  const streets: Point[][] = []
  const houses: Point[][] = []
  const gardens: Point[][] = []
  for (let column = left; column < right; column++) {
    for (let row = bottom; row < top; row++) {
      const corner = (x: number, y: number): Point => [(column + x) * WIDE, (row + y) * DEEP]
      const quad = (x: number, y: number, width: number, depth: number) =>
        [corner(x, y), corner(x + width, y), corner(x + width, y + depth), corner(x, y + depth)].map(back)
      if (!holds(corner(0, 0)) || !holds(corner(1, 1)) || !holds(corner(0, 1)) || !holds(corner(1, 0))) continue
      const luck = chance(column, row)
      if (luck > 0.2) streets.push([corner(0, 0), corner(1, 0)].map(back))
      if (chance(row, column) > 0.2) streets.push([corner(0, 0), corner(0, 1)].map(back))
      if (luck < 0.035) gardens.push(quad(0.08, 0.1, 0.84, 0.8))
      else {
        const count = 2 + Math.floor(luck * 3)
        for (let i = 0; i < count; i++) {
          const x = 0.1 + (0.82 / count) * i
          houses.push(quad(x, 0.14, 0.6 / count, 0.2 + chance(i, row) * 0.12))
          if (chance(column + i, row) > 0.25) houses.push(quad(x, 0.6, 0.66 / count, 0.26))
        }
      }
    }
  }
  return { streets: streets.map(shape), houses: houses.map(shape), gardens: gardens.map(shape) }
}

const ground = areas.map(({ kind, outline }, index) => ({
  kind,
  ...shape(outline),
  blocks: kind === 'town' ? blocks(outline, 0.12 + index * 0.23) : undefined,
}))
const ways = roads.map(({ kind, name, line }) => ({ kind, name, line, ...shape(line) }))

const FILL: Record<Area['kind'], string> = {
  sea: '#a9d9fb',
  water: '#a9d9fb',
  land: '#f1f5fb',
  town: '#e6ecf7',
  park: '#c6ecd9',
  hill: '#d5efe2',
  ridge: '#c2e6d4',
  peak: '#aedbc5',
  sand: '#fbeabf',
  track: '#ff8a7c',
  field: '#8edcb6',
}

/** Width in metres on the ground and least width in px; then colour and edge. */
const ROAD: Record<Road['kind'], { from: number; metres: number; least: number; color: string; edge: string }> = {
  path: { from: 13, metres: 4, least: 1.6, color: '#12b590', edge: '' },
  street: { from: 12, metres: 16, least: 1.4, color: '#ffffff', edge: '#cdd8ea' },
  main: { from: 9, metres: 26, least: 1.8, color: '#ffffff', edge: '#b9c8e2' },
  fast: { from: 7, metres: 30, least: 1.8, color: '#ffdf82', edge: '#e5b84a' },
}

const SIZE = 256
const short = (value: number) => Math.round(value * 10) / 10

/** The part of a line, or of what it encloses, that lies on the tile or close by. */
function cut(points: Point[], isClosed: boolean): Point[][] {
  const [low, high] = [-40, SIZE + 40]
  if (!isClosed) {
    const runs: Point[][] = [[]]
    points.forEach((point, i) => {
      const near = [points[i - 1] ?? point, point, points[i + 1] ?? point]
      const isAway = ([0, 1] as const).some(
        axis => near.every(at => at[axis] < low) || near.every(at => at[axis] > high),
      )
      if (isAway) runs.push([])
      else runs.at(-1)!.push(point)
    })
    return runs.filter(run => run.length > 1)
  }
  let left = points
  for (const axis of [0, 1] as const) {
    for (const [edge, sign] of [
      [low, 1],
      [high, -1],
    ] as const) {
      left = left.flatMap((to, i) => {
        const from = left.at(i - 1)!
        const [a, b] = [(from[axis] - edge) * sign, (to[axis] - edge) * sign]
        const t = a / (a - b)
        const crossing: Point[] =
          a < 0 === b < 0 ? [] : [[from[0] + (to[0] - from[0]) * t, from[1] + (to[1] - from[1]) * t]]
        return b < 0 ? crossing : [...crossing, to]
      })
    }
  }
  return left.length > 2 ? [left] : []
}

/** Draws the tile as an image of its own, sharp at every density. */
export function drawTile(zoom: number, column: number, row: number): string {
  const scale = SIZE * 2 ** zoom
  const metre = scale / 40_075_000 / Math.cos((31.2 * Math.PI) / 180)
  const onTile = ([x, y]: Point): Point => [x * scale - column * SIZE, y * scale - row * SIZE]

  const path = ({ points, box: [left, top, right, bottom] }: Shape, isClosed = false, isWhole = false) => {
    const [from, to] = [onTile([left, top]), onTile([right, bottom])]
    if (to[0] < -40 || to[1] < -40 || from[0] > SIZE + 40 || from[1] > SIZE + 40) return ''
    let last: Point = [Infinity, Infinity]
    const seen = points.map(onTile).filter((point, i, all) => {
      const isKept = distance(point, last) > 0.8 || i === all.length - 1
      if (isKept) last = point
      return isKept
    })
    return (isWhole ? [seen] : cut(seen, isClosed))
      .map(run => `M${run.map(([x, y]) => `${short(x)} ${short(y)}`).join('L')}${isClosed ? 'Z' : ''}`)
      .join('')
  }
  const fill = (d: string, color: string) => d && `<path d="${d}" fill="${color}"/>`
  const stroke = (d: string, color: string, width: number, more = '') =>
    d && `<path d="${d}" fill="none" stroke="${color}" stroke-width="${short(width)}" stroke-linejoin="round"${more}/>`

  const land = ground.map(area => {
    const d = path(area, true)
    if (!d) return ''
    const { streets, houses, gardens } = area.blocks ?? { streets: [], houses: [], gardens: [] }
    const all = (shapes: Shape[], from: number, isClosed = false) =>
      zoom < from ? '' : shapes.map(shape => path(shape, isClosed)).join('')
    return (
      fill(d, FILL[area.kind]) +
      fill(all(gardens, 13, true), FILL.park) +
      fill(all(houses, 16, true), '#d6dfef') +
      stroke(all(streets, 14), '#fff', Math.max(1, 9 * metre))
    )
  })
  const seen = ways
    .filter(({ kind }) => zoom >= ROAD[kind].from)
    // Dashes begin where the path begins, so that they meet at the edge of a tile.
    .map(way => ({ ...ROAD[way.kind], d: path(way, false, way.kind === 'path') }))
    .map(way => ({ ...way, width: Math.max(way.least, way.metres * metre) }))
  const roadway = [
    ...seen.map(({ d, edge, width }) => (edge && zoom > 11 ? stroke(d, edge, width + 2) : '')),
    ...seen.map(({ d, edge, color, width }) =>
      edge ? stroke(d, color, width) : stroke(d, color, width, ' stroke-dasharray="6 4"'),
    ),
  ]

  const words = labels(zoom).flatMap(({ text, at, turn, width, size, color, bold }) => {
    const [x, y] = onTile(at)
    if (Math.abs(x - SIZE / 2) > SIZE / 2 + width / 2 + size || Math.abs(y - SIZE / 2) > SIZE / 2 + width / 2 + size)
      return []
    return (
      `<text transform="translate(${short(x)} ${short(y)}) rotate(${short(turn)})" font-size="${size}" dy=".36em"` +
      `${bold ? ' font-weight="700"' : ''} fill="${color}">${text}</text>`
    )
  })
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${SIZE}" height="${SIZE}" viewBox="0 0 ${SIZE} ${SIZE}">` +
    `<path d="M0 0h${SIZE}v${SIZE}H0z" fill="${FILL.land}"/>${[...land, ...roadway].join('')}` +
    `<g text-anchor="middle" font-family="-apple-system,PingFang SC,HarmonyOS Sans SC,MiSans,Noto Sans CJK SC,sans-serif"` +
    ` stroke="#fff" stroke-width="3" stroke-linejoin="round" paint-order="stroke">${words.join('')}</g></svg>`
  )
}

interface Label {
  text: string
  at: Point
  turn: number
  width: number
  size: number
  color: string
  bold?: boolean
}

const NAME = {
  city: { size: 19, color: '#0e1c3f', bold: true },
  district: { size: 15, color: '#3a4868', bold: true },
  nature: { size: 12, color: '#0c7558' },
  water: { size: 13, color: '#1c6fb8' },
  bridge: { size: 11, color: '#3a4868' },
}

/**
 * The words of a zoom are laid out for the whole city at once, so that a word that reaches over several tiles is the
 * same on each. The first come, first served.
 */
const laidOut = new Map<number, Label[]>()
function labels(zoom: number): Label[] {
  const known = laidOut.get(zoom)
  if (known) return known

  const scale = SIZE * 2 ** zoom
  const placed: Label[] = []
  const put = (label: Label) => {
    const isFree = placed.every(other => {
      const [dx, dy] = [(label.at[0] - other.at[0]) * scale, (label.at[1] - other.at[1]) * scale]
      const reach = (label.width + other.width) / 2 + 8
      if (label.text === other.text && Math.hypot(dx, dy) < 420) return false
      return Math.abs(dy) > (label.turn || other.turn ? reach : 22) || Math.abs(dx) > reach
    })
    if (isFree) placed.push(label)
  }

  for (const { name, at, kind, from } of names) {
    if (zoom < from || (kind === 'city' && zoom > 12) || (kind === 'district' && zoom > 14)) continue
    const style = NAME[kind]
    put({ text: name, at: project(at), turn: 0, width: name.length * style.size, ...style })
  }
  for (const { name, kind, points } of zoom < 13 ? [] : [...ways].reverse()) {
    const size = kind === 'path' ? 11 : 12
    const width = name.length * size
    let along = 0
    for (let i = 1; i < points.length; i++) {
      const [from, to] = [points[i - 1]!, points[i]!]
      along += distance(from, to) * scale
      if (along < width) continue
      along = -250
      const ahead = points[Math.min(i + 3, points.length - 1)]!
      const behind = points[Math.max(i - 4, 0)]!
      const angle = (Math.atan2(ahead[1] - behind[1], ahead[0] - behind[0]) * 180) / Math.PI
      const turn = angle > 90 ? angle - 180 : angle < -90 ? angle + 180 : angle
      put({ text: name, at: to, turn, width, size, color: kind === 'path' ? '#0c7558' : '#56627f' })
    }
  }
  laidOut.set(zoom, placed)
  return placed
}
