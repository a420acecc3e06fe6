import { blocksOf } from './blocks'
import { areas, distance, cityLatitude, roads, type Area, type Point, type Road } from './ground'
import { labels, type Label } from './labels'
import { cutArea, cutLine, shape, type Shape } from './shapes'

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
const HOUSE = '#d6dfef'

/** The lowest zoom that shows a road, its width in metres, and its smallest width in px. */
const ROAD: Record<Road['kind'], { from: number; width: number; least: number; color: string; edge?: string }> = {
  path: { from: 13, width: 4, least: 1.6, color: '#12b590' },
  street: { from: 12, width: 16, least: 1.4, color: '#fff', edge: '#cdd8ea' },
  main: { from: 9, width: 26, least: 1.8, color: '#fff', edge: '#b9c8e2' },
  fast: { from: 7, width: 30, least: 1.8, color: '#ffdf82', edge: '#e5b84a' },
}

const FONT = "-apple-system,'PingFang SC','HarmonyOS Sans SC',MiSans,'Noto Sans CJK SC',sans-serif"

const ground = areas.map(({ kind, outline }, index) => {
  const { streets, houses, gardens } = blocksOf(kind === 'town' ? outline : [], 0.12 + index * 0.23)
  return {
    color: FILL[kind],
    outline: shape(outline),
    streets: streets.map(shape),
    houses: houses.map(shape),
    gardens: gardens.map(shape),
  }
})
const ways = roads.map(({ kind, line }) => ({ ...ROAD[kind], line: shape(line) }))

const TILE_PX = 256
/** Shapes are also drawn this far outside the tile, as their edges may reach into it. */
const MARGIN_PX = 40
const [LOW, HIGH] = [-MARGIN_PX, TILE_PX + MARGIN_PX]

const EQUATOR_M = 40_075_000

const short = (value: number) => Math.round(value * 10) / 10
const fill = (d: string, color: string) => d && `<path d="${d}" fill="${color}"/>`
const stroke = (d: string, color: string, width: number, more = '') =>
  d && `<path d="${d}" fill="none" stroke="${color}" stroke-width="${short(width)}" stroke-linejoin="round"${more}/>`

/** Draws a tile of the map as SVG, so that it is sharp on every screen. */
export function drawTile(zoom: number, column: number, row: number): string {
  const scale = TILE_PX * 2 ** zoom
  const metre = scale / EQUATOR_M / Math.cos((cityLatitude * Math.PI) / 180)
  const onTile = ([x, y]: Point): Point => [x * scale - column * TILE_PX, y * scale - row * TILE_PX]

  /**
   * The points of a shape on the tile, without those that are too close to be told apart. Empty if the shape is
   * elsewhere.
   */
  const seen = ({ points, box: [left, top, right, bottom] }: Shape): Point[] => {
    const [from, to] = [onTile([left, top]), onTile([right, bottom])]
    if (to[0] < LOW || to[1] < LOW || from[0] > HIGH || from[1] > HIGH) return []
    let last: Point = [Infinity, Infinity]
    return points.map(onTile).filter((point, i) => {
      const isKept = distance(point, last) > 0.8 || i === points.length - 1
      if (isKept) last = point
      return isKept
    })
  }
  const draw = (points: Point[]) =>
    points.length ? `M${points.map(([x, y]) => `${short(x)} ${short(y)}`).join('L')}` : ''
  const line = (shape: Shape) => cutLine(seen(shape), LOW, HIGH).map(draw).join('')
  const area = (shape: Shape) => {
    const outline = seen(shape)
    const d = outline.length ? draw(cutArea(outline, LOW, HIGH)) : ''
    return d && `${d}Z`
  }
  const all = (shapes: Shape[], from: number, draw: (shape: Shape) => string) =>
    zoom < from ? '' : shapes.map(draw).join('')

  const land = ground.map(({ color, outline, streets, houses, gardens }) => {
    const d = area(outline)
    if (!d) return ''
    return (
      fill(d, color) +
      fill(all(gardens, 13, area), FILL.park) +
      fill(all(houses, 16, area), HOUSE) +
      stroke(all(streets, 14, line), '#fff', Math.max(1, 9 * metre))
    )
  })

  const visible = ways
    .filter(({ from }) => zoom >= from)
    .map(way => ({ ...way, width: Math.max(way.least, way.width * metre) }))
  const edges = visible.map(({ line: way, edge, width }) =>
    edge && zoom > 11 ? stroke(line(way), edge, width + 2) : '',
  )
  const surfaces = visible.map(({ line: way, edge, color, width }) =>
    edge
      ? stroke(line(way), color, width)
      : // A path isn't cut to the tile, so that its dashes meet those of the next tile.
        stroke(draw(seen(way)), color, width, ' stroke-dasharray="6 4"'),
  )

  const word = ({ text, at, turn, width, size, color, isBold }: Label) => {
    const [x, y] = onTile(at)
    const reach = width / 2 + size
    if (x < -reach || y < -reach || x > TILE_PX + reach || y > TILE_PX + reach) return ''
    return (
      `<text transform="translate(${short(x)} ${short(y)}) rotate(${short(turn)})" font-size="${size}" dy=".36em"` +
      `${isBold ? ' font-weight="700"' : ''} fill="${color}">${text}</text>`
    )
  }
  return (
    `<svg xmlns="http://www.w3.org/2000/svg" width="${TILE_PX}" height="${TILE_PX}" viewBox="0 0 ${TILE_PX} ${TILE_PX}">` +
    [fill(`M0 0h${TILE_PX}v${TILE_PX}H0z`, FILL.land), ...land, ...edges, ...surfaces].join('') +
    `<g text-anchor="middle" font-family="${FONT}" stroke="#fff" stroke-width="3" stroke-linejoin="round" paint-order="stroke">` +
    `${labels(zoom, scale).map(word).join('')}</g></svg>`
  )
}
