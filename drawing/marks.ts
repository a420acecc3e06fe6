import { figures } from './figures'
import { glyph, type Ink } from './icons'
import { scene, type Scene } from './scene'
import { box, disc, drawing, nested, shape, type Picture } from './svg'

const inTheMiddle = (icon: Picture, size: number) => nested(icon, (size - icon.width) / 2, (size - icon.height) / 2)

/** An icon in a circle. */
export const coin = (icon: Picture, ground: string, size = 48): Picture =>
  drawing(size, size, disc(size / 2, size / 2, size / 2, ground) + inTheMiddle(icon, size))

/** A button for the pages that show a run under way. It is almost as dark as their background. */
export const control = (icon: string, ground = '#1a2850', size = 60) =>
  coin(glyph(icon, 'white', size * 0.47), ground, size)

/** The main button of the pages that show a run under way. */
export const brightControl = (icon: string, size = 92): Picture =>
  drawing(
    size,
    size,
    '<linearGradient id="bright" x2=".5" y2="1"><stop stop-color="#428ffc"/><stop offset="1" stop-color="#22cdf2"/></linearGradient>' +
      disc(size / 2, size / 2, size / 2, 'url(#bright)') +
      inTheMiddle(glyph(icon, '#060d22', size * 0.48), size),
  )

/** A circle with a short text, such as SOS or GO. */
export const call = (text: string, ground: string, size = 40, ink = '#ffffff'): Picture =>
  drawing(
    size,
    size,
    disc(size / 2, size / 2, size / 2, ground) +
      figures(text, size / 2, size / 2, size * (text.length > 2 ? 0.44 : 0.6), ink),
  )

/** A marker for a map. Its tip points at the marked place. */
export const pin = (icon: string, color: string, width = 30, height = 34): Picture =>
  drawing(
    width,
    height,
    shape('M15 34C12 28 1.5 22.5 1.5 14.2A13.5 13.5 0 0 1 28.5 14.2C28.5 22.5 18 28 15 34Z', '#fff') +
      shape('M15 30.6C12.4 25.8 3.7 21.4 3.7 14.2A11.3 11.3 0 0 1 26.3 14.2C26.3 21.4 17.6 25.8 15 30.6Z', color) +
      nested(glyph(icon, 'white', 15), 7.5, 6.6),
    { view: '0 0 30 34' },
  )

/** A dot with a halo, which marks the user's position on a map. */
export const here = (color: string, size = 30): Picture =>
  drawing(size, size, disc(15, 15, 15, color, 0.2) + disc(15, 15, 8.5, '#fff') + disc(15, 15, 6, color), {
    view: '0 0 30 30',
  })

/** A stamp that shows a state, such as "done" or "refused": a tilted ring with an icon in it. */
export function stamp(icon: string, ink: Ink, size = 60): Picture {
  const sign = glyph(icon, ink, 28)
  const ring = glyph('circle', ink, 70)
  return drawing(
    size,
    size,
    `<g transform="rotate(-12 30 30)" opacity=".8">${nested(ring, -5, -5)}${nested(sign, 16, 16)}</g>`,
    { view: '0 0 60 60' },
  )
}

/** One colour of a map's legend. */
export const swatch = (fill: string, edge: string, size = 20): Picture =>
  drawing(
    size,
    size,
    `<rect x=".75" y=".75" width="18.5" height="18.5" rx="5" fill="${fill}" stroke="${edge}" stroke-width="1.5"/>`,
  )

/** A large icon in the middle of a page, which shows success or failure. */
export const verdict = (icon: string, color: string, size = 120): Picture =>
  drawing(
    size,
    size,
    disc(60, 60, 60, color, 0.12) +
      disc(60, 60, 46, color, 0.2) +
      disc(60, 60, 34, color) +
      inTheMiddle(glyph(icon, 'white', 38), 120),
    { view: '0 0 120 120' },
  )

/** The empty place for a picture that the user can add. */
export const slot = (icon: string, size = 100): Picture =>
  drawing(size, size, box(0, 0, size, size, '#eef3fb', { radius: 10 }) + inTheMiddle(glyph(icon, 'soft', 32), size))

/** A happy person with a check mark, shown after something has worked. */
export const done = (description: Scene): Picture => {
  const glad = scene({ width: 260, height: 170, radius: 20, ...description })
  const check = coin(glyph('check-bold', 'white', 26), '#0b8f70', 48)
  return drawing(260, 194, nested(glad, 0, 0) + disc(212, 166, 28, '#fff') + nested(check, 188, 142))
}

/** The background of a card: plain, with the bend of a track in its corner. */
export function card(width: number, height: number, lane: string, ground = '#ffffff', radius = 16): Picture {
  const lanes = [40, 68, 96].map(radius => `<circle cx="${width + 12}" cy="-14" r="${radius}"/>`)
  return drawing(
    width,
    height,
    box(0, 0, width, height, ground) + `<g fill="none" stroke="${lane}" stroke-width="14">${lanes.join('')}</g>`,
    { crop: 'middle', radius },
  )
}
