import { box, disc, PAINT, round, shade, shape } from './svg'

const PENNANT_PAINTS = [PAINT.sun, PAINT.coral, PAINT.mint, PAINT.blue, PAINT.violet]

/** A sagging line of pennants. `swing` (-1 to 1) is how the wind moves them. */
export function bunting(width: number, sag: number, swing = 0) {
  const count = Math.round(width / 26)
  const height = (x: number) => 4 + sag * 4 * (x / width) * (1 - x / width)
  const pennants = Array.from({ length: count }, (_, i) => {
    const x = ((i + 0.5) * width) / count
    const y = round(height(x))
    const tip = round(x + swing * (i % 2 ? 4 : -4))
    return shape(`M${round(x - 9)} ${y}H${round(x + 9)}L${tip} ${y + 20}Z`, PENNANT_PAINTS[i % PENNANT_PAINTS.length]!)
  })
  return (
    `<path d="M0 4Q${width / 2} ${4 + sag * 2} ${width} 4" fill="none" stroke="#fff" stroke-width="2"/>` +
    pennants.join('')
  )
}

/** A hall with a tower, lit or still dark. `flag` (-1 to 1) is how the wind moves its flag. */
export function hall({ lit, flag = 0 }: { lit: boolean; flag?: number }) {
  const [wall, roof, glow] = lit ? ['#fff3d6', PAINT.coral, PAINT.sun] : ['#dde4f0', '#aab6cd', '#c6d0e2']
  const column = (x: number) => box(x, 84, 7, 40, lit ? '#ffffff' : '#eef2f9')
  const pane = (x: number, y: number) => box(x, y, 8, 11, glow, { radius: 1 })
  return [
    `<ellipse cx="90" cy="140" rx="84" ry="9" fill="${lit ? PAINT.mint : '#b9c4d8'}"/>`,
    `<path d="M90 8V30" stroke="${shade(roof, 0.3)}" stroke-width="2"/>`,
    shape(
      `M90 8Q100 ${6 + flag * 3} 112 ${10 - flag * 3}V${20 - flag * 3}Q100 ${16 + flag * 3} 90 18Z`,
      lit ? PAINT.violet : roof,
    ),
    shape('M90 26L108 44H72Z', roof),
    box(76, 44, 28, 40, wall),
    disc(90, 58, 8, '#fff'),
    `<path d="M90 53V58H94" fill="none" stroke="${shade(roof, 0.4)}" stroke-width="1.6"/>`,
    box(18, 78, 144, 56, wall),
    [26, 42, 126, 142].map(x => pane(x, 88) + pane(x, 108)).join(''),
    shape('M50 84L90 62L130 84Z', roof),
    box(56, 84, 68, 50, shade(wall, 0.08)),
    [58, 72, 86, 100, 114].map(column).join(''),
    box(52, 124, 76, 5, '#fff'),
    box(46, 129, 88, 6, lit ? '#fff' : '#eef2f9'),
  ].join('')
}
