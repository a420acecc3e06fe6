import { box, disc, limb, PAINT, round, shade, shape } from './svg'

/** The colours of a time of day. */
export interface Tone {
  /** The colours at the top of the sky and at the horizon. */
  sky: [string, string]
  sun: string
  cloud: string
  /** The colours of the landscape, from the farthest layer to the nearest. */
  depth: [string, string, string]
  water: string
  /** The colour of windows, ripples and road marks. */
  glow: string
  leaf: string
}

export const TONES = {
  day: {
    sky: ['#7cc8ff', '#c6ebff'],
    sun: '#ffffff',
    cloud: '#ffffff',
    depth: ['#8ccbfb', '#4b9df6', '#1f6fe6'],
    water: '#39b4f4',
    glow: '#ffffff',
    leaf: '#17b890',
  },
  dawn: {
    sky: ['#ffb27c', '#ffe3b5'],
    sun: '#fff6da',
    cloud: '#fff0c8',
    depth: ['#f9a58c', '#dd6f86', '#7c4a9c'],
    water: '#f98f7d',
    glow: '#fff0c8',
    leaf: '#8a4f98',
  },
  dusk: {
    sky: ['#5b49c9', '#ff9d8a'],
    sun: '#ffe08a',
    cloud: '#b98be0',
    depth: ['#a66bc9', '#4c37a2', '#35298c'],
    water: '#7d5ad0',
    glow: '#ffd233',
    leaf: '#3c2f96',
  },
  night: {
    sky: ['#0a1d55', '#1747ac'],
    sun: '#ffe9a3',
    cloud: '#2f62cc',
    depth: ['#1c4fbd', '#123a92', '#0b2568'],
    water: '#1a56cb',
    glow: '#ffd233',
    leaf: '#0f4f8c',
  },
  spring: {
    sky: ['#8be3e6', '#dcf8ee'],
    sun: '#fff4b8',
    cloud: '#ffffff',
    depth: ['#8fe0c4', '#37c39b', '#0f9a78'],
    water: '#4fcfe6',
    glow: '#ffffff',
    leaf: '#0c8468',
  },
} satisfies Record<string, Tone>
export type ToneName = keyof typeof TONES

/**
 * What a function that draws a place receives: the size of the picture, the colours, the sun's x (0 left, 1 right) and
 * a source of random numbers.
 */
interface View {
  w: number
  h: number
  tone: Tone
  sunAt: number
  chance: () => number
}

const times = <Item>(count: number, make: (index: number) => Item) => Array.from({ length: count }, (_, i) => make(i))

/**
 * A shape that fills everything below a curve. The heights of the curve at the left, middle and right are shares of the
 * picture.
 */
const ground = ({ w, h }: View, left: number, middle: number, right: number, fill: string) =>
  shape(`M0 ${round(h * left)}Q${w / 2} ${round(h * middle)} ${w} ${round(h * right)}V${h}H0Z`, fill)

function sky(view: View) {
  const { w, h, tone, sunAt } = view
  return [
    box(0, 0, w, h, tone.sky[0]),
    ground(view, 0.34, 0.2, 0.3, shade(tone.sky[0], 0.5, tone.sky[1])),
    ground(view, 0.5, 0.36, 0.44, tone.sky[1]),
    disc(w * sunAt, h * 0.3, h * 0.17, tone.sun, 0.28),
    disc(w * sunAt, h * 0.3, h * 0.11, tone.sun),
    `<g fill="${tone.cloud}" opacity=".7" transform="translate(${round(w * 0.1)} ${round(h * 0.14)}) scale(${round(h / 20) / 10})">`,
    '<rect y="8" width="46" height="10" rx="5"/><rect x="10" width="24" height="16" rx="8"/></g>',
  ].join('')
}

function hill({ w, h, chance }: View, foot: number, rise: number, fill: string) {
  const shift = chance() * 0.1
  const x = (share: number) => round(w * share)
  const y = (share: number) => round(h * (foot - rise * share))
  return shape(
    `M0 ${y(0)}C${x(0.14 + shift)} ${y(1)} ${x(0.3 + shift)} ${y(1)} ${x(0.5)} ${y(0.2)}` +
      `S${x(0.8 + shift)} ${y(1.1)} ${w} ${y(0.3)}V${h}H0Z`,
    fill,
  )
}

const tree = (x: number, y: number, size: number, leaf: string) =>
  box(x - size * 0.05, y - size * 0.5, size * 0.1, size * 0.5, shade(leaf, 0.45)) +
  `<g fill="${leaf}">${limb([x, y - size * 0.82], size * 0.2, [x, y - size * 0.5], size * 0.25)}</g>` +
  `<g fill="${shade(leaf, 0.2)}">${limb([x + size * 0.08, y - size * 0.74], size * 0.11, [x + size * 0.1, y - size * 0.48], size * 0.13)}</g>`

/** Houses along the horizon, with the city's tower among them. */
export function skyline(
  { w, h, tone, chance }: Pick<View, 'w' | 'h' | 'chance'> & { tone: Pick<Tone, 'depth' | 'glow'> },
  horizon: number,
) {
  const houses: string[] = []
  for (let x = -4; x < w;) {
    const wide = h * (0.1 + chance() * 0.1)
    const tall = h * (0.1 + chance() * 0.24)
    houses.push(box(x, h * horizon - tall, wide, tall + 2, tone.depth[chance() < 0.5 ? 0 : 1], { radius: 1.5 }))
    if (tall > h * 0.2) {
      const floor = (k: number) => h * horizon - tall + h * (0.04 + k * 0.05)
      houses.push(...times(3, k => box(x + wide * 0.25, floor(k), wide * 0.5, h * 0.014, tone.glow, { opacity: 0.55 })))
    }
    x += wide + h * 0.012
  }
  const x = w * 0.3
  const top = h * (horizon - 0.46)
  const mast =
    `M${round(x - h * 0.022)} ${round(h * horizon)}L${round(x - h * 0.006)} ${round(top)}` +
    `h${round(h * 0.012)}L${round(x + h * 0.022)} ${round(h * horizon)}Z`
  return [
    ...houses,
    shape(mast, tone.depth[1]),
    disc(x, top + h * 0.1, h * 0.036, tone.depth[1]),
    box(x - h * 0.05, top + h * 0.09, h * 0.1, h * 0.016, tone.glow, { radius: 1 }),
  ].join('')
}

function track(view: View) {
  const { w, h, tone, chance } = view
  // The lanes meet at a point far to the right of the picture. Only their visible part is drawn.
  const lane = (i: number) => {
    const vanishing = 1.5
    const foot = i * 0.42 - 1.9
    const on = (x: number) => {
      const share = (vanishing - x) / (vanishing - foot)
      return `${round(w * x)} ${round(h * (0.53 + 0.47 * share))}`
    }
    return `<path d="M${on(1.02)}L${on(Math.max(foot, -0.02))}" stroke="#ffe3dc" stroke-width="${round(h * 0.011)}"/>`
  }
  return [
    sky(view),
    hill(view, 0.56, 0.12, tone.depth[0]),
    ...times(7, i => tree((w * i) / 6 + chance() * 8, h * 0.6, h * (0.18 + chance() * 0.06), tone.leaf)),
    box(0, h * 0.58, w, h * 0.06, tone.leaf),
    box(0, h * 0.63, w, h * 0.37, PAINT.coral),
    ...times(9, lane),
  ]
}

function river(view: View) {
  const { w, h, tone, chance } = view
  const ripple = () =>
    box(w * chance(), h * (0.59 + chance() * 0.18), w * (0.06 + chance() * 0.12), h * 0.012, tone.glow, {
      radius: 2,
      opacity: 0.5,
    })
  return [
    sky(view),
    skyline(view, 0.56),
    box(0, h * 0.56, w, h * 0.3, tone.water),
    ...times(9, ripple),
    ground(view, 0.78, 0.7, 0.8, tone.leaf),
    ground(view, 0.86, 0.78, 0.88, shade(tone.sky[1], 0.12)),
    tree(w * 0.92, h * 0.82, h * 0.34, tone.leaf),
  ]
}

function hills(view: View) {
  const { w, h, tone, chance } = view
  const x = (share: number) => round(w * share)
  const y = (share: number) => round(h * share)
  const footpath =
    `M${x(0.3)} ${h}C${x(0.42)} ${y(0.9)} ${x(0.74)} ${y(0.9)} ${x(0.58)} ${y(0.78)}` +
    `C${x(0.7)} ${y(0.86)} ${x(0.62)} ${y(0.92)} ${x(0.62)} ${h}Z`
  return [
    sky(view),
    hill(view, 0.6, 0.26, tone.depth[0]),
    hill(view, 0.72, 0.2, tone.depth[1]),
    ...[0.12, 0.2, 0.84].map(at => tree(w * at, h * 0.74, h * (0.2 + chance() * 0.08), tone.leaf)),
    hill(view, 0.86, 0.14, tone.depth[2]),
    shape(footpath, tone.sky[1]),
  ]
}

function road(view: View) {
  const { w, h, tone } = view
  const dash = (i: number) =>
    shape(
      `M${round(w * (i * 0.26 - 0.04))} ${round(h * 0.87)}h${round(w * 0.13)}l${round(-h * 0.03)} ${round(h * 0.025)}h${round(-w * 0.13)}Z`,
      tone.glow,
      0.9,
    )
  return [
    sky(view),
    skyline(view, 0.6),
    ...[0.05, 0.2, 0.62, 0.78, 0.94].map(at => tree(w * at, h * 0.68, h * 0.26, tone.leaf)),
    box(0, h * 0.66, w, h * 0.05, tone.leaf),
    box(0, h * 0.7, w, h * 0.3, tone.depth[2]),
    ...times(5, dash),
  ]
}

function court({ w, h, tone }: View) {
  const net = `M${round(w * 0.78)} ${round(h * 0.35)}h${round(-h * 0.16)}l${round(h * 0.03)} ${round(h * 0.12)}h${round(h * 0.09)}Z`
  return [
    box(0, 0, w, h, tone.depth[2]),
    box(0, h * 0.46, w, h * 0.2, tone.depth[1]),
    box(0, h * 0.66, w, h * 0.34, '#ffab4a'),
    box(0, h * 0.66, w, h * 0.02, '#fff'),
    `<ellipse cx="${w / 2}" cy="${h}" rx="${round(w * 0.34)}" ry="${round(h * 0.2)}" fill="none" stroke="#fff" stroke-width="${round(h * 0.014)}"/>`,
    box(w * 0.82, h * 0.24, h * 0.03, h * 0.43, tone.depth[0]),
    box(w * 0.78, h * 0.1, h * 0.05, h * 0.3, '#fff', { radius: 2 }),
    shape(net, '#fff', 0.5),
    box(w * 0.78 - h * 0.17, h * 0.33, h * 0.17, h * 0.025, PAINT.coral),
  ]
}

function hall({ w, h, tone }: View) {
  const mesh = times(9, i => `M${round(w * (0.74 + i * 0.03))} ${round(h * 0.5)}V${round(h * 0.62)}`)
  return [
    box(0, 0, w, h, shade(tone.sky[1], 0.1)),
    ...times(4, i => box(w * (0.06 + i * 0.24), h * 0.1, w * 0.17, h * 0.14, '#fff', { radius: 4, opacity: 0.75 })),
    box(0, h * 0.56, w, h * 0.1, tone.depth[1]),
    box(0, h * 0.66, w, h * 0.34, '#22a889'),
    box(0, h * 0.7, w, h * 0.012, '#fff'),
    box(0, h * 0.94, w, h * 0.016, '#fff'),
    `<path d="${mesh.join('')}M${round(w * 0.72)} ${round(h * 0.56)}H${w}" stroke="#fff" stroke-opacity=".7" stroke-width="1"/>`,
    box(w * 0.72, h * 0.485, w * 0.3, h * 0.02, '#fff'),
    box(w * 0.715, h * 0.48, h * 0.02, h * 0.34, tone.depth[2]),
  ]
}

function pitch(view: View) {
  const { w, h, tone, chance } = view
  const goal = `M${round(w * 0.72)} ${round(h * 0.7)}V${round(h * 0.47)}H${round(w * 0.98)}V${round(h * 0.7)}`
  return [
    sky(view),
    ...times(6, i => tree((w * i) / 5 + chance() * 8, h * 0.62, h * (0.2 + chance() * 0.08), tone.leaf)),
    box(0, h * 0.6, w, h * 0.4, '#35b673'),
    ...times(3, i => box(0, h * (0.66 + i * 0.13), w, h * 0.065, '#2aa565')),
    box(0, h * 0.7, w, h * 0.01, '#fff'),
    `<path d="${goal}" fill="#fff" fill-opacity=".25" stroke="#fff" stroke-width="${round(h * 0.016)}"/>`,
  ]
}

/** A swimmer seen from above, who swims to the right. */
function swimmer(x: number, y: number, size: number, cap: string) {
  const arm = (side: 1 | -1, reach: number) =>
    limb([x - size * 0.1, y + side * size * 0.13], size * 0.05, [x + size * reach, y + side * size * 0.2], size * 0.035)
  const splash = [0, 1, 2].map(i =>
    disc(x - size * (0.62 + i * 0.07), y + size * (i - 1) * 0.06, size * 0.05, '#fff', 0.8),
  )
  return [
    `<g fill="#eaa87f">${arm(1, 0.34)}${arm(-1, -0.42)}${limb([x - size * 0.1, y], size * 0.15, [x - size * 0.6, y], size * 0.06)}</g>`,
    `<g fill="${PAINT.ink}">${limb([x - size * 0.12, y], size * 0.12, [x - size * 0.32, y], size * 0.1)}</g>`,
    disc(x + size * 0.1, y, size * 0.1, cap),
    ...splash,
  ].join('')
}

function pool({ w, h, chance }: View) {
  const rope = (y: number) => times(14, i => disc((w * i) / 13, y, h * 0.018, i % 2 ? '#fff' : PAINT.coral))
  const lane = (i: number) => [
    box(0, h * i * 0.22, w, h * 0.11, '#fff', { opacity: 0.12 }),
    ...rope(h * (0.165 + i * 0.22)),
  ]
  const caps = [PAINT.sun, PAINT.coral, '#fff']
  return [
    // The pool is indoors, so its colours don't depend on the time of day.
    box(0, 0, w, h, TONES.day.water),
    ...times(5, lane).flat(),
    ...caps.map((cap, i) => swimmer(w * (0.34 + chance() * 0.5), h * (0.275 + i * 0.22), h * 0.3, cap)),
  ]
}

const window = ({ w, h, tone }: View, x: number, y: number, wide: number, high: number) => [
  box(w * x, h * y, w * wide, h * high, '#fff', { radius: 6 }),
  box(w * (x + 0.02), h * (y + 0.02), w * (wide - 0.04), h * (high - 0.04), tone.sky[0], { radius: 4 }),
]

const floor = ({ w, h }: View, fill: string, mat: string) => [
  box(0, h * 0.74, w, h * 0.26, fill),
  `<ellipse cx="${round(w * 0.54)}" cy="${round(h * 0.89)}" rx="${round(w * 0.34)}" ry="${round(h * 0.07)}" fill="${mat}"/>`,
]

const WOOD = '#e9b880'

/** Rooms to train in, as functions that return their shapes. Those at the wall are drawn first, then the floor. */
const ROOMS: ((view: View) => string[])[] = [
  // At home, beside the window.
  view => [
    ...window(view, 0.08, 0.12, 0.34, 0.4),
    box(view.w * 0.24, view.h * 0.12, view.w * 0.02, view.h * 0.4, '#fff'),
    ...floor(view, view.tone.depth[0], PAINT.mint),
  ],
  // A living room: a lamp, a shelf of books and a plant.
  view => {
    const { w, h, tone, chance } = view
    const book = (i: number) =>
      box(w * (0.1 + i * 0.035), h * (0.3 - chance() * 0.05), w * 0.026, h * 0.12, tone.depth[i % 3]!, { radius: 1 })
    return [
      ...times(7, book),
      box(w * 0.07, h * 0.4, w * 0.3, h * 0.025, '#fff', { radius: 2 }),
      box(w * 0.846, h * 0.3, w * 0.012, h * 0.46, tone.depth[2]),
      shape(
        `M${round(w * 0.8)} ${round(h * 0.32)}L${round(w * 0.828)} ${round(h * 0.18)}H${round(w * 0.876)}L${round(w * 0.904)} ${round(h * 0.32)}Z`,
        PAINT.sun,
      ),
      ...floor(view, WOOD, PAINT.blue),
      tree(w * 0.06, h * 0.82, h * 0.36, tone.leaf),
      box(w * 0.06 - h * 0.05, h * 0.74, h * 0.1, h * 0.1, '#fff', { radius: 3 }),
    ]
  },
  // A dance studio: mirrors and a barre.
  view => {
    const { w, h, tone } = view
    const mirror = (i: number) => [
      box(w * (0.04 + i * 0.32), h * 0.1, w * 0.29, h * 0.56, tone.sky[1]),
      shape(
        `M${round(w * (0.16 + i * 0.32))} ${round(h * 0.1)}h${round(w * 0.06)}l${round(-h * 0.12)} ${round(h * 0.56)}h${round(-w * 0.06)}Z`,
        '#fff',
        0.5,
      ),
    ]
    return [
      box(0, 0, w, h, shade(tone.depth[0], 0.1)),
      ...times(3, mirror).flat(),
      box(0, h * 0.5, w, h * 0.022, WOOD),
      ...floor(view, shade(WOOD, 0.12), shade(WOOD, 0.25)),
    ]
  },
  // A gym: a rack of weights under a long window.
  view => {
    const { w, h, tone, chance } = view
    const weight = (i: number) => {
      const size = h * (0.035 + chance() * 0.02)
      const [x, y] = [w * (0.09 + (i % 4) * 0.11), h * (i < 4 ? 0.52 : 0.66)]
      return (
        box(x, y - size * 0.25, w * 0.05, size * 0.5, '#fff') +
        disc(x, y, size, tone.depth[2]) +
        disc(x + w * 0.05, y, size, tone.depth[2])
      )
    }
    return [
      ...window(view, 0.05, 0.08, 0.9, 0.3),
      ...times(4, i => box(w * (0.22 + i * 0.18), h * 0.08, w * 0.012, h * 0.3, '#fff')),
      ...times(8, weight),
      ...[0.56, 0.7].map(y => box(w * 0.05, h * y, w * 0.47, h * 0.02, tone.depth[1])),
      ...floor(view, tone.depth[1], tone.depth[0]),
    ]
  },
  // A school's hall: wall bars, and a ball in the corner.
  view => {
    const { w, h, tone } = view
    const bars = (x: number) => [
      ...times(7, i => box(w * x, h * (0.12 + i * 0.085), w * 0.2, h * 0.02, WOOD)),
      ...[0, 0.19].map(side => box(w * (x + side), h * 0.08, w * 0.014, h * 0.66, shade(WOOD, 0.2))),
    ]
    return [
      box(0, h * 0.44, w, h * 0.3, shade(tone.sky[1], 0.16)),
      ...[0.05, 0.27, 0.74].flatMap(bars),
      ...floor(view, '#f3a95c', PAINT.coral),
      disc(w * 0.93, h * 0.8, h * 0.06, PAINT.violet),
    ]
  },
]

function room(view: View) {
  // Similar seeds give similar first random numbers, so the first one is skipped.
  view.chance()
  const layout = ROOMS[Math.floor(view.chance() * ROOMS.length)]!
  return [box(0, 0, view.w, view.h, shade(view.tone.sky[1], 0.06)), ...layout(view)]
}

export const PLACES = { track, river, hills, road, court, hall, pitch, pool, room } satisfies Record<
  string,
  (view: View) => string[]
>
export type PlaceName = keyof typeof PLACES
