import { encode } from 'uqr'
import { box, drawing, shape, type Picture } from './svg'

/** The app's logo: three leaning lanes. */
export const logo = (size: number): Picture =>
  drawing(
    size,
    size,
    box(0, 0, 64, 64, '#165fe8', { radius: 16 }) +
      '<g transform="translate(6.8) skewX(-12)" fill="#fff"><rect x="15" y="16" width="8" height="32" rx="2.5"/>' +
      '<rect x="28" y="16" width="8" height="32" rx="2.5"/><rect x="41" y="16" width="8" height="32" rx="2.5" fill="#ffd233"/></g>',
    { view: '0 0 64 64' },
  )

/** A QR code with a white margin. */
export function code(text: string, size: number, ink = '#0e1c3f'): Picture {
  const { data } = encode(text, { border: 2 })
  const dots = data.flatMap((row, y) => row.map((isDark, x) => (isDark ? `M${x} ${y}h1v1h-1z` : '')))
  const side = data.length
  return drawing(size, size, box(0, 0, side, side, '#fff') + shape(dots.join(''), ink), { view: `0 0 ${side} ${side}` })
}
