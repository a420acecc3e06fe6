import { athlete, groundUnder, POSES, skeleton, type Kit, type PoseName } from './athlete'
import { GEAR } from './gear'
import { PLACES, skyline, TONES, type PlaceName, type ToneName } from './places'
import { seededRandom, drawing, nested, round, shape, type Picture } from './svg'

interface Figure extends Kit {
  pose?: PoseName
  /** Colour of the bicycle, if the person rides one. */
  frame?: string
}

/** Draws a person with their shadow. They are `size` px high, and their feet or wheels touch the ground at y. */
export function figure(x: number, y: number, size: number, { pose = 'run', frame = '#fff', ...kit }: Figure) {
  const scale = size / 112
  const rides = pose === 'ride'
  const ground = rides ? 57 : groundUnder(POSES[pose])
  const gear = GEAR[pose]
  const held = gear?.draw(skeleton(POSES[pose]), frame) ?? ''
  const shadow = rides ? { x: 16, width: 46, y: ground } : { x: 6, width: 26, y: ground + 4 }
  return (
    `<g transform="translate(${round(x)} ${round(y - ground * scale)}) scale(${Math.round(scale * 1000) / 1000})">` +
    `<ellipse cx="${shadow.x}" cy="${round(shadow.y)}" rx="${shadow.width}" ry="2.6" fill="#0a2568" fill-opacity=".26"/>` +
    `${gear?.behind ? held : ''}${athlete(POSES[pose], kit)}${gear?.behind ? '' : held}</g>`
  )
}

export interface Scene {
  width?: number
  height?: number
  place?: PlaceName
  tone?: ToneName
  /** Seed for random details of the place, such as its houses and trees. */
  seed?: number
  /** `x` is a share of the picture's width, `ground` and `size` are shares of its height. */
  people?: (Figure & { x?: number; ground?: number; size?: number })[]
  /** Covers the left side with this colour, so that a page can show text there. */
  calm?: string
  /** Radius of the corners, if the picture doesn't fill the width of the page. */
  radius?: number
}

const STRIPE_SLOPE = Math.tan((12 * Math.PI) / 180)

/** A place at a time of day and, if wanted, people in it. The same description gives the same picture. */
export function scene(description: Scene): Picture {
  const { width = 160, height = 160, place = 'track', tone = 'day', seed = 7, people = [], calm, radius } = description
  const view = { w: width, h: height, tone: TONES[tone], sunAt: calm ? 0.88 : 0.72, chance: seededRandom(seed) }

  const edge = width * 0.58
  const stripe = (from: number, to: number, opacity: number, color: string) => {
    const foot = (x: number) => round(x && x - height * STRIPE_SLOPE)
    return shape(`M${round(from)} 0H${round(to)}L${foot(to)} ${height}H${foot(from)}Z`, color, opacity)
  }
  const words = calm
    ? stripe(0, edge, 1, calm) + stripe(edge + 6, edge + 14, 0.8, calm) + stripe(edge + 20, edge + 24, 0.55, calm)
    : ''
  const figures = people.map(({ x = 0.5, size = 0.6, ground = 0.9, ...who }) =>
    figure(width * x, height * ground, height * size, who),
  )
  const content = [...PLACES[place](view), words, ...figures].join('')
  return drawing(width, height, content, { crop: 'middle', radius })
}

/** The picture for an empty list: one person, about to begin. */
export const empty = (place: PlaceName, tone: ToneName, pose: PoseName, who: Kit, seed = 21): Picture =>
  scene({
    width: 278,
    height: 200,
    radius: 20,
    place,
    tone,
    seed,
    people: [{ ...who, pose, x: pose === 'ride' ? 0.44 : 0.47, size: pose === 'ride' ? 0.6 : 0.66, ground: 0.93 }],
  })

/** One person without ground or shadow. `view` is the visible part; the hip is at 0 0. */
export const cutout = (width: number, height: number, view: string, { pose = 'run', ...kit }: Figure): Picture =>
  drawing(width, height, athlete(POSES[pose], kit), { view })

export interface Field {
  width: number
  height: number
  /** The middle of the bend, the radius of its innermost lane, the width of a lane and their number. */
  bend: { x: number; y: number; radius: number; lane?: number; lanes?: number }
  /** The y at which the distant city stands. */
  city?: number
  people?: (Figure & { x: number; y: number; size: number })[]
}

/** Draws what decorates a blue background: the bend of a track, a distant city and people who run. */
export function field({ width, height, bend, city, people = [] }: Field): Picture {
  const { x, y, radius, lane = 46, lanes = 7 } = bend
  const rings = Array.from({ length: lanes }, (_, i) => {
    const ring = `<circle cx="${x}" cy="${y}"`
    return (
      `${ring} r="${radius + (i - 0.5) * lane}" stroke-width="${lane}" stroke-opacity="${i % 2 ? 0.02 : 0.08}"/>` +
      `${ring} r="${radius + i * lane}" stroke-width="2" stroke-opacity=".46"/>`
    )
  })
  const far = skyline(
    { w: width, h: 100, tone: { depth: ['#fff', '#fff', '#fff'], glow: '#165fe8' }, chance: seededRandom(23) },
    0.6,
  )
  const content = [
    city ? `<g opacity=".2" transform="translate(0 ${city - 60})">${far}</g>` : '',
    `<g fill="none" stroke="#fff">${rings.join('')}</g>`,
    ...people.map(({ x, y, size, ...who }) => figure(x, y, size, who)),
  ]
  return drawing(width, height, content.join(''), { crop: 'bottom' })
}

/** The drawing of `field` together with its blue background, for pages that don't add one by the class `field`. */
export function blueField(description: Field, radius = 0): Picture {
  const { width, height } = description
  const turn = (162 * Math.PI) / 180
  const [x, y] = [Math.sin(turn), -Math.cos(turn)]
  const half = (width * x + height * y) / 2
  const end = (side: 1 | -1) => [round(width / 2 + side * half * x), round(height / 2 + side * half * y)]
  const [x1, y1] = end(-1)
  const [x2, y2] = end(1)
  const stops = [
    ['0', '#0b49d8'],
    ['.54', '#165fe8'],
    ['.8', '#2b96fa'],
    ['.98', '#22cdf2'],
  ]
  const content =
    `<linearGradient id="blue" gradientUnits="userSpaceOnUse" x1="${x1}" y1="${y1}" x2="${x2}" y2="${y2}">` +
    `${stops.map(([offset, color]) => `<stop offset="${offset}" stop-color="${color}"/>`).join('')}</linearGradient>` +
    shape(`M0 0H${width}V${height}H0Z`, 'url(#blue)') +
    nested(field(description), 0, 0)
  return drawing(width, height, content, { crop: 'middle', radius })
}
