import { createRequire } from 'node:module'
import type { IconifyJSON } from '@iconify-json/ph'
import { athlete, POSES } from './athlete'
import type { Person } from './people'
import { box, disc, drawing, shape, type Picture } from './svg'

const require = createRequire(import.meta.url)
const phosphor: IconifyJSON = require('@iconify-json/ph/icons.json')
const brands: IconifyJSON = require('@iconify-json/simple-icons/icons.json')

/** The colours of icons: those of the interface, and some with a meaning, such as red for errors. */
export const INK = {
  blue: '#165fe8',
  ink: '#0e1c3f',
  soft: '#56627f',
  pale: '#c3cde0',
  white: '#ffffff',
  red: '#e5352b',
  sun: '#ffb400',
  mint: '#0b8f70',
}
/** An ink by name, or any colour. */
export type Ink = keyof typeof INK | `#${string}`
const inkColors: Record<string, string> = INK
const colorOf = (ink: Ink) => inkColors[ink] ?? ink

function iconBody(name: string) {
  const icon = phosphor.icons[name] ?? phosphor.icons[phosphor.aliases?.[name]?.parent ?? '']
  if (!icon) throw new Error(`No icon is called ${name}`)
  return icon.body
}
const inked = (drawn: string, color: string) => drawn.replaceAll('currentColor', color)

/** An icon of the Phosphor set in one colour. `name` is, for example, "heart", "heart-bold" or "heart-fill". */
export const glyph = (name: string, ink: Ink = 'blue', size = 24): Picture =>
  drawing(size, size, inked(iconBody(name), colorOf(ink)), { view: '0 0 256 256' })

/** The logo of another company, for signing in, sharing and paying. */
export function brand(name: string, color: string, size = 28): Picture {
  const icon = brands.icons[name]
  if (!icon) throw new Error(`No brand is called ${name}`)
  return drawing(size, size, inked(icon.body, color), { view: '0 0 24 24' })
}

/** Splits a two-tone icon into its pale layer and its outline, so that each gets its own paint. */
const PALE_LAYER = /<(path|circle|rect)[^>]*opacity="\.2"[^>]*>/g
function layers(name: string) {
  const drawn = iconBody(`${name}-duotone`)
  const pale = drawn.match(PALE_LAYER) ?? []
  return { pale: pale.join('').replaceAll(' opacity=".2"', ''), outline: drawn.replace(PALE_LAYER, '') }
}

const PALE_PAINTS = { blue: '#a5dcff', sun: '#ffd233', coral: '#ff9e8f', mint: '#7fe3c6', violet: '#c3b4ff' }
export type Paint = keyof typeof PALE_PAINTS
export const PAINTS = Object.keys(PALE_PAINTS) as Paint[]

function twoPaints(name: string, paint: Paint) {
  const { pale, outline } = layers(name)
  return `<g fill="${PALE_PAINTS[paint]}">${pale}</g>${inked(outline, INK.blue)}`
}

/** A two-coloured icon for an entry of a grid or a list: a blue outline over a pale `paint`. */
export const duo = (name: string, paint: Paint = 'blue', size = 28): Picture =>
  drawing(size, size, twoPaints(name, paint), { view: '0 0 256 256' })

export const TILE = {
  blue: ['#2d7dfa', '#1a69ea'],
  sun: ['#ff8f1f', '#f57a05'],
  coral: ['#ff5d4d', '#ee4534'],
  mint: ['#12b590', '#06a17d'],
  violet: ['#7a5bff', '#6845f5'],
} as const

/** The icon for a service of the app: white with a yellow detail, on track lanes. */
export function tile(name: string, paint: Paint = 'blue', size = 52): Picture {
  const [ground, lane] = TILE[paint]
  const lanes = `<g fill="none" stroke="${lane}" stroke-width="15.2"><circle cx="58.2" cy="61.4" r="40.1"/><circle cx="58.2" cy="61.4" r="62.1"/></g>`
  const icon = `<g fill="#ffe27a">${layers(name).pale}</g>${inked(iconBody(`${name}-fill`), INK.white)}`
  return drawing(
    size,
    size,
    `<clipPath id="tile"><rect width="52" height="52" rx="18"/></clipPath>` +
      `<g clip-path="url(#tile)">${box(0, 0, 52, 52, ground)}${disc(58.2, 61.4, 25.5, lane)}${lanes}</g>` +
      `<g transform="translate(10 10) scale(.125)">${icon}</g>`,
    { view: '0 0 52 52' },
  )
}

const GOODS_GROUND = {
  blue: ['#dcebff', '#cde1ff'],
  sun: ['#fff0cc', '#ffe7b0'],
  coral: ['#ffe4df', '#ffd6cf'],
  mint: ['#d5f5eb', '#c2efe1'],
  violet: ['#e8e2ff', '#dcd3ff'],
} as const

/** A large icon on a pale ground, for goods and for anything that has no picture. */
export function goods(name: string, paint: Paint = 'blue', size = 160): Picture {
  const [ground, lane] = GOODS_GROUND[paint]
  const lanes = [60, 96, 132].map(radius => `<circle cx="170" cy="180" r="${radius}"/>`)
  return drawing(
    size,
    size,
    box(0, 0, 160, 160, ground) +
      `<g fill="none" stroke="${lane}" stroke-width="16">${lanes.join('')}</g>` +
      '<ellipse cx="80" cy="128" rx="42" ry="4" fill="#0a2568" fill-opacity=".12"/>' +
      `<g transform="translate(32 30) scale(.375)">${twoPaints(name, paint)}</g>`,
    { view: '0 0 160 160', crop: 'middle' },
  )
}

/** A person's head and shoulders. Pages crop the picture to a circle. */
export const avatar = ({ backdrop, ...kit }: Person, size = 44): Picture =>
  drawing(size, size, shape('M-20-60h50v50h-50z', backdrop) + athlete(POSES.walk, kit), {
    view: '-13 -51 28 28',
    crop: 'middle',
  })
