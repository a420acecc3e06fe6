import { at, between, disc, group, limb, line, PAINT, reach, round, shade, shape, type Point } from './svg'

/**
 * The angles of a person's limbs, seen from the side. 0 degrees hangs down, 90 points forward (right). The near limbs
 * are those towards the viewer.
 */
export interface Pose {
  lean: number
  head: number
  farArm: Arm
  nearArm: Arm
  farLeg: Leg
  nearLeg: Leg
}
type Arm = readonly [upper: number, lower: number]
type Leg = readonly [upper: number, lower: number, foot: number]

export const POSES = {
  run: { lean: 12, head: 6, farArm: [48, 142], nearArm: [-62, 28], farLeg: [-34, -98, -20], nearLeg: [66, -8, 78] },
  sprint: { lean: 20, head: 8, farArm: [62, 150], nearArm: [-74, 14], farLeg: [-44, -84, -6], nearLeg: [84, 2, 86] },
  jog: { lean: 7, head: 4, farArm: [30, 128], nearArm: [-44, 42], farLeg: [-22, -72, -10], nearLeg: [42, -4, 84] },
  carry: { lean: 9, head: 4, farArm: [34, 96], nearArm: [26, 88], farLeg: [-34, -98, -20], nearLeg: [66, -8, 78] },
  walk: { lean: 3, head: 2, farArm: [24, 44], nearArm: [-24, -6], farLeg: [-22, -34, 50], nearLeg: [24, 12, 98] },
  ride: { lean: 52, head: 28, farArm: [38, 62], nearArm: [36, 60], farLeg: [26, 2, 90], nearLeg: [82, -14, 80] },
  squat: { lean: 34, head: 8, farArm: [92, 92], nearArm: [88, 88], farLeg: [88, -16, 90], nearLeg: [82, -20, 90] },
  jump: { lean: 0, head: 0, farArm: [150, 172], nearArm: [-150, -170], farLeg: [26, 10, 60], nearLeg: [-28, -34, 20] },
  shoot: { lean: 4, head: 12, farArm: [134, 166], nearArm: [122, 176], farLeg: [-12, -26, 40], nearLeg: [22, -22, 60] },
  lunge: { lean: 0, head: 0, farArm: [20, 96], nearArm: [-22, 66], farLeg: [-24, -84, -4], nearLeg: [84, -2, 90] },
  stretch: { lean: -8, head: -6, farArm: [168, 196], nearArm: [160, 190], farLeg: [8, 4, 90], nearLeg: [-6, -4, 90] },
  dribble: { lean: 18, head: 2, farArm: [30, 84], nearArm: [34, 62], farLeg: [-16, -48, 40], nearLeg: [48, -14, 88] },
  kick: { lean: -12, head: 8, farArm: [70, 96], nearArm: [-70, -30], farLeg: [2, -8, 88], nearLeg: [58, 44, 128] },
  smash: { lean: -8, head: -16, farArm: [96, 120], nearArm: [196, 150], farLeg: [-20, -46, 30], nearLeg: [28, -2, 88] },
  lift: { lean: 0, head: -4, farArm: [166, 178], nearArm: [162, 176], farLeg: [10, -4, 90], nearLeg: [-8, -8, 90] },
  skip: { lean: 2, head: 0, farArm: [10, 66], nearArm: [-6, 64], farLeg: [14, -24, 50], nearLeg: [8, -30, 44] },
  yoga: {
    lean: -4,
    head: -14,
    farArm: [160, 168],
    nearArm: [172, 176],
    farLeg: [-58, -62, -10],
    nearLeg: [84, -2, 90],
  },
  taichi: { lean: 2, head: 0, farArm: [82, 104], nearArm: [40, 96], farLeg: [-34, -34, 62], nearLeg: [54, -14, 88] },
} satisfies Record<string, Pose>

export type PoseName = keyof typeof POSES

/** How a person looks: clothes, skin and hair. */
export interface Kit {
  shirt?: string
  shorts?: string
  shoe?: string
  skin?: 0 | 1 | 2
  hair?: string
  cut?: Cut
  /** Colour of the headband or cap. */
  band?: string
  /** A race number on the shirt. */
  bib?: boolean
  /** Whether the joints and bones that the camera detects are drawn over the body. */
  joints?: boolean
}

export const SKIN = [
  { near: '#f7bd98', far: '#dc946e' },
  { near: '#eaa87f', far: '#c8835b' },
  { near: '#cd8a60', far: '#a9693f' },
] as const

type Cut = 'short' | 'tail' | 'bun' | 'bob' | 'cap'
type Face = Required<Pick<Kit, 'skin' | 'hair' | 'cut'>> & Pick<Kit, 'band'>

// The parts of the head are drawn around its middle, which is at 0 0.
const HAIR_BEHIND: Record<Cut, string> = {
  short: '',
  cap: '',
  tail: 'M-4 -3q-9 -2 -14 5q5 -1 7 1q3 -3 8 -1z',
  bun: 'M-9.7 -6a3.3 3.3 0 1 0 6.6 0a3.3 3.3 0 1 0 -6.6 0z',
  bob: 'M-6.6 -2C-8.4 3 -8 7 -6.2 8.6C-3.6 9 -2 7 -1.6 1z',
}
const SCALP = 'M5 -2.4C5 -8.6 -6.6 -9.6 -6.6 -.8C-6.6 3 -4.2 4 -3.2 1.8C-2.6 -1.4 -.6 -3 5 -2.4Z'
const HEADBAND = 'M-6.3 -2Q-1 -5 5 -3'
const CAP = 'M-6.4 -.6C-7 -9.6 5.4 -9.4 5.4 -3.4L11 -2.2Q10 -1 4.6 -1.6Z'
const HAIR_UNDER_CAP = 'M-6.4 -.8Q-5.8 3.4 -3.4 2.2L-2.4 -1.2Z'

/** Where the joints of a pose are, with the hip at 0 0. A standing person is about 112 units high. */
export function skeleton(pose: Pose) {
  const hip: Point = [0, 0]
  const chest = reach(hip, 180 - pose.lean, 27)
  const neck = reach(hip, 180 - pose.lean, 31)

  const arm = ([upper, lower]: Arm) => {
    const elbow = reach(chest, upper, 15)
    return { shoulder: chest, elbow, hand: reach(elbow, lower, 13.5) }
  }
  const leg = ([upper, lower, foot]: Leg) => {
    const knee = reach(hip, upper, 24)
    const ankle = reach(knee, lower, 24)
    return { hip, knee, ankle, foot, heel: reach(ankle, foot + 180, 1.6), toe: reach(ankle, foot, 8.2) }
  }
  return {
    hip,
    chest,
    head: reach(neck, 180 - pose.head, 9.6),
    farArm: arm(pose.farArm),
    nearArm: arm(pose.nearArm),
    farLeg: leg(pose.farLeg),
    nearLeg: leg(pose.nearLeg),
  }
}
export type Skeleton = ReturnType<typeof skeleton>

/** How far the ground lies below the hip in a pose. */
export function groundUnder(pose: Pose) {
  const { farLeg, nearLeg } = skeleton(pose)
  return Math.max(...[farLeg, nearLeg].flatMap(({ heel, toe }) => [heel[1], toe[1]])) + 3
}

function drawHead(middle: Point, tilt: number, { cut, hair, band, skin }: Face) {
  const { near, far } = SKIN[skin]
  const top =
    cut === 'cap'
      ? shape(CAP, band ?? PAINT.coral) + shape(HAIR_UNDER_CAP, hair)
      : shape(SCALP, hair) + (band ? `<path d="${HEADBAND}" stroke="${band}" stroke-width="2" fill="none"/>` : '')
  return (
    `<g transform="translate(${at(middle)}) rotate(${tilt})">${shape(HAIR_BEHIND[cut], hair)}` +
    `<ellipse rx="5.3" ry="6.3" fill="${near}"/>${top}${disc(-2.2, 1.2, 1.3, far)}</g>`
  )
}

function drawJoints({ nearArm, chest, hip, nearLeg }: Skeleton) {
  const bones = [
    [nearArm.shoulder, nearArm.elbow, nearArm.hand],
    [chest, hip],
    [nearLeg.hip, nearLeg.knee, nearLeg.ankle],
  ]
  const dots = bones.flat().map(([x, y]) => `<circle cx="${round(x)}" cy="${round(y)}" r="2.2"/>`)
  return (
    `<g fill="none" stroke="#fff" stroke-width="1.1">${bones.map(bone => `<path d="${line(bone)}"/>`).join('')}</g>` +
    `<g fill="${PAINT.cyan}" stroke="#fff" stroke-width="1.2">${dots.join('')}</g>`
  )
}

/** A person of flat shapes, seen from the side, with the hip at 0 0. */
export function athlete(pose: Pose, kit: Kit = {}) {
  const { shirt = PAINT.sun, shorts = PAINT.ink, shoe = PAINT.coral, skin = 0, hair = '#17204a', cut = 'short' } = kit
  const { near, far } = SKIN[skin]
  const body = skeleton(pose)

  const arm = ({ shoulder, elbow, hand }: Skeleton['nearArm'], isFar = false) =>
    group(
      isFar ? far : near,
      limb(shoulder, 3.6, elbow, 2.9),
      limb(elbow, 2.9, hand, 2.1),
      limb(hand, 2.6, hand, 2.6),
    ) + group(isFar ? shade(shirt) : shirt, limb(shoulder, 4.7, between(shoulder, elbow, 0.5), 4.4))

  const leg = ({ hip, knee, ankle, heel, toe, foot }: Skeleton['nearLeg'], isFar = false) => {
    const sole = [heel, toe].map(end => reach(end, foot - 90, 2.3))
    return (
      group(isFar ? far : near, limb(hip, 5.9, knee, 4), limb(knee, 4, ankle, 2.4)) +
      group('#fff', limb(between(knee, ankle, 0.8), 2.9, ankle, 2.7)) +
      group(isFar ? shade(shoe) : shoe, limb(heel, 3.2, toe, 2)) +
      `<path d="${line(sole)}" stroke="#fff" stroke-width="1.7" stroke-linecap="round"/>` +
      group(isFar ? shade(shorts, 0.5, '#06123a') : shorts, limb(hip, 7, between(hip, knee, 0.56), 6.4))
    )
  }

  const number =
    `<g transform="translate(${at(body.chest)}) rotate(${pose.lean})">` +
    `<rect x="-2.6" y="8.4" width="8" height="6.8" rx="1" fill="${shirt === '#ffffff' ? PAINT.sun : '#fff'}"/>` +
    `<path d="M-.8 10.8h4.4M-.8 13h3" stroke="${shorts}" stroke-width="1.1"/></g>`

  return [
    arm(body.farArm, true),
    leg(body.farLeg, true),
    group(far, limb(body.chest, 3, body.head, 2.6)),
    group(shirt, limb(body.chest, 7, between(body.hip, body.chest, 0.1), 6)),
    kit.bib ? number : '',
    leg(body.nearLeg),
    drawHead(body.head, pose.head, { skin, hair, cut, band: kit.band }),
    arm(body.nearArm),
    kit.joints ? drawJoints(body) : '',
  ].join('')
}
