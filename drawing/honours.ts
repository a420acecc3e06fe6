import { figures } from './figures'
import { glyph, INK, TILE, type Paint } from './icons'
import { box, disc, drawing, nested, PAINT, shade, shape, type Picture } from './svg'

const METAL = {
  1: { face: '#ffd233', edge: '#f5a80c', ink: '#7a4a00' },
  2: { face: '#dfe7f5', edge: '#aebdd8', ink: '#3f5076' },
  3: { face: '#f7b27c', edge: '#dd8746', ink: '#7a3a0c' },
}

/** The medal for first, second or third place. */
export function medal(place: keyof typeof METAL, size = 28): Picture {
  const { face, edge, ink } = METAL[place]
  return drawing(
    size,
    size,
    shape('M6 0H13L15 6L17 0H24L20 13H10Z', INK.blue) +
      shape('M9 0H13L16 9L14.6 13H13Z', PAINT.cyan) +
      disc(15, 19, 11, edge) +
      disc(15, 19, 8.8, face) +
      figures(String(place), 14.6, 19, 15, ink),
    { view: '0 0 30 30' },
  )
}

/** A medal on its ribbon. Without `paint`, a dashed grey ring shows that the medal isn't won yet. */
export function award(icon: string, paint?: Paint, size = 160): Picture {
  const view = { view: '0 0 160 160' }
  if (!paint) {
    const ring =
      '<circle cx="80" cy="98" r="50" fill="#eaf0fa" stroke="#aebad2" stroke-width="4" stroke-dasharray="10 6"/>'
    return drawing(size, size, ring + nested(glyph(icon, '#8391b0', 52), 54, 72), view)
  }
  const [face, lane] = TILE[paint]
  return drawing(
    size,
    size,
    shape('M40 0H72L92 52H64Z', '#1450bd') +
      shape('M88 0H120L96 52H64Z', INK.blue) +
      shape('M98 0H108L84 52H74Z', '#a9ccff') +
      disc(80, 101, 56, '#dbe3f1') +
      disc(80, 98, 56, shade(face, 0.5, '#ffffff')) +
      disc(80, 98, 45, face) +
      `<clipPath id="face"><circle cx="80" cy="98" r="45"/></clipPath><g clip-path="url(#face)">${[
        shape('M58 40H78L54 156H34Z', '#ffffff', 0.14),
        shape('M86 40H92L68 156H62Z', '#ffffff', 0.14),
        shape('M140 70L150 160H80Q120 130 124 70Z', lane),
      ].join('')}</g>` +
      nested(glyph(`${icon}-fill`, 'white', 52), 54, 72),
    view,
  )
}

/** The medal for finishing a race, with the length of the race on it. Its ribbon hangs from the upper edge. */
export function finisher(kilometres: string, size = 160): Picture {
  const [x, y] = [80, 100]
  const leaf = (angle: number) =>
    `<ellipse cx="${x}" cy="${y + 38}" rx="7" ry="3.2" fill="#dd8f00" transform="rotate(${angle} ${x} ${y}) rotate(${angle > 0 ? 30 : -30} ${x} ${y + 38})"/>`
  const band = (from: number, to: number, fill: string) =>
    shape(`M${from} 0H${to}L${80 + (to - 34) * 0.3} 50H${80 + (from - 34) * 0.3}Z`, fill) +
    shape(`M${160 - from} 0H${160 - to}L${80 - (to - 34) * 0.3} 50H${80 - (from - 34) * 0.3}Z`, fill)
  return drawing(
    size,
    size,
    band(12, 46, '#ff5d4d') +
      band(24, 34, '#ffe9e6') +
      box(68, 34, 24, 20, '#f5a80c', { radius: 5 }) +
      disc(x, y, 56, '#f5a80c') +
      disc(x, y, 50, '#ffd233') +
      `<circle cx="${x}" cy="${y}" r="45" fill="none" stroke="#f5a80c" stroke-width="1.5"/>` +
      [-130, -112, -94, -76, -58, 58, 76, 94, 112, 130].map(leaf).join('') +
      figures(kilometres, x - 2, y, kilometres.length > 2 ? 34 : 48, '#6b3a00'),
    { view: '0 0 160 160' },
  )
}

/** A leaning label with a user's level. */
export const level = (number: string, isReached = true): Picture =>
  drawing(
    58,
    22,
    `<g transform="translate(4.6) skewX(-12)"><rect width="52" height="22" rx="6" fill="${isReached ? '#ffd233' : '#dfe5ef'}"/></g>` +
      figures(`Lv.${number}`, 28.5, 11, 19, isReached ? INK.ink : INK.soft),
  )

/** A golden ring with leaves at its foot, which pages put around an avatar. */
export function wreath(size: number): Picture {
  const leaf = (angle: number) =>
    `<ellipse cx="50" cy="93" rx="8" ry="3.6" fill="#ffb400" transform="rotate(${angle} 50 50) rotate(${angle > 0 ? 28 : -28} 50 93)"/>`
  return drawing(
    size,
    size,
    '<circle cx="50" cy="50" r="42" fill="none" stroke="#ffd233" stroke-width="5"/>' +
      [-64, -48, -32, -16, 16, 32, 48, 64].map(leaf).join('') +
      nested(glyph('star-fill', '#ffd233', 22), 39, 80),
    { view: '0 0 100 100' },
  )
}

/** A podium with first place in the middle. */
export function podium(width: number, height: number) {
  const step = (place: '1' | '2' | '3', x: number, share: number, color: string) => {
    const top = height * (1 - share)
    const wide = width * 0.3
    return (
      box(x, top, wide, height - top, color) +
      box(x, top, wide, 6, shade(color, 0.35, '#ffffff')) +
      figures(place, x + wide / 2, top + (height - top) / 2 + 4, 54, '#fff')
    )
  }
  return (
    step('2', width * 0.05, 0.72, '#2d7dfa') +
    step('3', width * 0.65, 0.58, '#2d7dfa') +
    step('1', width * 0.35, 0.96, '#165fe8')
  )
}
