/** A drawing, and its size in the app in px, for a phone that is 375 px wide. */
export interface Picture {
  width: number
  height: number
  svg: string
  /** For an animated picture: its frames, in their order. */
  frames?: string[]
}

export type Point = readonly [x: number, y: number]

export const PAINT = {
  sun: '#ffd233',
  coral: '#ff5d4d',
  mint: '#12b590',
  blue: '#2d7dfa',
  violet: '#7a5bff',
  cyan: '#22cdf2',
  ink: '#0f2a66',
}

/** Rounds to one decimal: that is exact enough, and keeps the files small. */
export const round = (value: number) => Math.round(value * 10) / 10
export const at = ([x, y]: Point) => `${round(x)} ${round(y)}`
export const line = (points: readonly Point[]) => `M${points.map(at).join('L')}`
export const group = (fill: string, ...shapes: string[]) => `<g fill="${fill}">${shapes.join('')}</g>`

const radians = (degrees: number) => (degrees * Math.PI) / 180

/** The point at this distance in a direction: 0 degrees is down, 90 right. */
export const reach = ([x, y]: Point, degrees: number, length: number): Point => [
  x + Math.sin(radians(degrees)) * length,
  y + Math.cos(radians(degrees)) * length,
]

export const between = ([x1, y1]: Point, [x2, y2]: Point, share: number): Point => [
  x1 + (x2 - x1) * share,
  y1 + (y2 - y1) * share,
]

// Only the fill gets the opacity. With an opacity for the whole element, resvg makes a layer, and crashes if the
// element is far outside the picture.
const fillOpacity = (opacity: number) => (opacity < 1 ? ` fill-opacity="${opacity}"` : '')

export const box = (
  x: number,
  y: number,
  width: number,
  height: number,
  fill: string,
  { radius = 0, opacity = 1 } = {},
) =>
  `<rect x="${round(x)}" y="${round(y)}" width="${round(width)}" height="${round(height)}" rx="${radius}" fill="${fill}"${fillOpacity(opacity)}/>`

export const disc = (x: number, y: number, radius: number, fill: string, opacity = 1) =>
  `<circle cx="${round(x)}" cy="${round(y)}" r="${round(radius)}" fill="${fill}"${fillOpacity(opacity)}/>`

export const shape = (path: string, fill: string, opacity = 1) =>
  `<path d="${path}" fill="${fill}"${fillOpacity(opacity)}/>`

/** Draws the outline around two circles, which makes limbs, soles and tree tops. */
export function limb([x1, y1]: Point, r1: number, [x2, y2]: Point, r2: number) {
  const distance = Math.hypot(x2 - x1, y2 - y1)
  if (distance <= Math.abs(r1 - r2) + 0.01) {
    return `<circle cx="${round(x1)}" cy="${round(y1)}" r="${Math.max(r1, r2)}"/>`
  }
  const along = Math.atan2(y2 - y1, x2 - x1)
  const open = Math.acos((r1 - r2) / distance)
  const touch = (x: number, y: number, radius: number, side: 1 | -1) =>
    at([x + radius * Math.cos(along + side * open), y + radius * Math.sin(along + side * open)])
  return (
    `<path d="M${touch(x1, y1, r1, 1)}A${r1} ${r1} 0 1 1 ${touch(x1, y1, r1, -1)}` +
    `L${touch(x2, y2, r2, -1)}A${r2} ${r2} 0 0 1 ${touch(x2, y2, r2, 1)}Z"/>`
  )
}

const channels = (hex: string) => [1, 3, 5].map(start => parseInt(hex.slice(start, start + 2), 16))

/** The colour for the shadow side: mixed with dark blue instead of black. */
export function shade(color: string, amount = 0.22, towards: string = PAINT.ink) {
  const goal = channels(towards)
  const mixed = channels(color).map((from, index) => Math.round(from + (goal[index]! - from) * amount))
  return `#${mixed.map(channel => channel.toString(16).padStart(2, '0')).join('')}`
}

/** Returns a function that gives random numbers from 0 to 1. The same seed always gives the same ones. */
export function seededRandom(seed: number) {
  let state = seed
  return () => {
    state = (Math.imul(state ^ (state >>> 15), 2246822519) + 0x9e3779b9) | 0
    return (state >>> 8) / 2 ** 24
  }
}

interface Frame {
  view?: string
  /**
   * The part that stays visible if the drawing has to fill a frame of another shape, as a photo does. Undefined: the
   * whole drawing is always visible.
   */
  crop?: 'middle' | 'bottom'
  /** Radius of the corners. */
  radius?: number
}

export function drawing(width: number, height: number, content: string, frame: Frame = {}): Picture {
  const { view = `0 0 ${width} ${height}`, crop, radius } = frame
  const fit = crop ? ` preserveAspectRatio="xMidY${crop === 'bottom' ? 'Max' : 'Mid'} slice"` : ''
  // The id contains the size and the radius. So if one SVG holds two drawings with the same id, their frames are equal.
  const name = `frame-${width}-${height}-${radius}`
  const inner = radius
    ? `<clipPath id="${name}"><rect width="${width}" height="${height}" rx="${radius}"/></clipPath>` +
      `<g clip-path="url(#${name})">${content}</g>`
    : content
  return {
    width,
    height,
    svg: `<svg xmlns="http://www.w3.org/2000/svg" width="${width}" height="${height}" viewBox="${view}"${fit}>${inner}</svg>`,
  }
}

/** Puts a drawing into another one, with its top left corner at x y. */
export const nested = ({ svg }: Picture, x: number, y: number) => svg.replace('<svg', `<svg x="${x}" y="${y}"`)

export const moving = (frames: [Picture, ...Picture[]]): Picture => ({
  ...frames[0],
  frames: frames.map(frame => frame.svg),
})
