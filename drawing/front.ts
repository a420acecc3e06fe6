import { SKIN, type Kit } from './athlete'
import { at, between, disc, group, limb, PAINT, reach, shade, shape, type Point } from './svg'

/**
 * The angles of a person's limbs, seen from the front. 0 degrees hangs down, 90 points away from the body. The limb on
 * the left of the picture comes first.
 */
export interface FrontPose {
  /** How far the trunk leans to the right, in degrees. */
  sway?: number
  arms: readonly [Arm, Arm]
  legs: readonly [Arm, Arm]
}
type Arm = readonly [upper: number, lower: number]

const HEAD_TOP = 'M-6.2 -.6C-7 -9.8 7 -9.8 6.2 -.6C5.4 -3.6 3 -4.6 0 -4.6C-3 -4.6 -5.4 -3.6 -6.2 -.6Z'

const SIDES = [-1, 1] as const

/** Where the joints of a pose are, with the hip at 0 0. The limb on the left of the picture comes first. */
export function frontSkeleton({ sway = 0, arms, legs }: FrontPose) {
  const middle: Point = [0, 0]
  const chest = reach(middle, 180 - sway, 26)
  return {
    sway,
    head: reach(middle, 180 - sway, 40.6),
    arms: SIDES.map((side, i) => {
      const shoulder = reach(chest, 90 - sway, side * 8)
      const elbow = reach(shoulder, side * arms[i]![0], 15)
      return { shoulder, elbow, hand: reach(elbow, side * arms[i]![1], 13.5) }
    }),
    legs: SIDES.map((side, i) => {
      const hip: Point = [side * 4.4, 0]
      const knee = reach(hip, side * legs[i]![0], 24)
      const ankle = reach(knee, side * legs[i]![1], 24)
      return { hip, knee, ankle, toe: [ankle[0] + side * 2.4, ankle[1] + 4.4] satisfies Point }
    }),
  }
}
type Skeleton = ReturnType<typeof frontSkeleton>

/** The same person as `athlete` draws, but seen from the front, with the hip at 0 0. */
export function athleteFromFront(pose: FrontPose, kit: Kit = {}) {
  const { shirt = PAINT.sun, shorts = PAINT.ink, shoe = PAINT.coral, skin = 0, hair = '#17204a' } = kit
  const { near, far } = SKIN[skin]
  const { arms, legs, head, sway } = frontSkeleton(pose)
  const swaying = (...shapes: string[]) =>
    sway ? `<g transform="rotate(${sway})">${shapes.join('')}</g>` : shapes.join('')

  const leg = ({ hip, knee, ankle, toe }: Skeleton['legs'][0]) =>
    group(near, limb(hip, 5.4, knee, 3.8), limb(knee, 3.8, ankle, 2.4)) +
    group('#fff', limb(between(knee, ankle, 0.82), 2.8, ankle, 2.6)) +
    group(shoe, limb(ankle, 2.9, toe, 3.1)) +
    group(shorts, limb(hip, 6.2, between(hip, knee, 0.56), 6))
  const arm = ({ shoulder, elbow, hand }: Skeleton['arms'][0]) =>
    group(near, limb(shoulder, 3.4, elbow, 2.8), limb(elbow, 2.8, hand, 2.1), limb(hand, 2.6, hand, 2.6)) +
    group(shade(shirt, 0.08), limb(shoulder, 4.4, between(shoulder, elbow, 0.5), 4.1))

  return [
    ...legs.map(leg),
    swaying(
      group(far, limb([0, -27], 3, [0, -36], 2.7)),
      shape('M-8 -30.4Q0 -32 8 -30.4Q12 -29 11 -24L8.6 -4Q8 2 4 2.4H-4Q-8 2 -8.6 -4L-11 -24Q-12 -29 -8 -30.4Z', shirt),
    ),
    shape('M-10.4 -4H10.4L10.8 4Q0 7 -10.8 4Z', shorts),
    ...arms.map(arm),
    `<g transform="translate(${at(head)})${sway ? ` rotate(${sway})` : ''}">${disc(-5.6, 0.6, 1.3, far)}${disc(5.6, 0.6, 1.3, far)}`,
    `<ellipse rx="5.4" ry="6.4" fill="${near}"/>${shape(HEAD_TOP, hair)}</g>`,
  ].join('')
}
