import type { Pose } from './athlete'
import type { FrontPose } from './front'
import type { Movement } from './movement'

type Limb = readonly [upper: number, lower: number]

const fromFront = (arm: Limb, leg: Limb, otherArm = arm, otherLeg = leg): FrontPose => ({
  arms: [arm, otherArm],
  legs: [leg, otherLeg],
})
const fromSide = (lean: number, arm: Limb, leg: Limb, otherArm = arm, otherLeg = leg): Pose => ({
  lean,
  head: lean,
  nearArm: arm,
  farArm: otherArm,
  nearLeg: [...leg, foot(leg)],
  farLeg: [...otherLeg, foot(otherLeg)],
})

/** The angle of a foot: flat on the floor if the shin is nearly upright, otherwise at a right angle to the shin. */
const foot = ([, shin]: Limb) => (Math.abs(shin) < 50 ? 90 : shin + 90)

const DOWN = [-2, -2] as const
const HANGING = [6, 3] as const
const LEVEL = [90, 90] as const
const stand = fromFront(HANGING, DOWN)
const standLevel = fromSide(0, LEVEL, DOWN)
const squat = fromSide(34, LEVEL, [94, -22])
/** Arms held out and knees slightly bent: the posture before squats and kicks. */
const ready = fromSide(5, [94, 94], [12, -10])

/** Lying on the back, with the head to the right. The phone that films the person lies on its side. */
const supine = { lies: true, mirrored: true, onSide: true } as const
const KNEES_UP = [128, 22] as const
const FLAT = [90, 90] as const

const skip: Movement = {
  steps: [
    { ...fromFront([16, 60], DOWN), lift: 0 },
    { ...fromFront([16, 66], DOWN), lift: 6 },
  ],
  start: stand,
  pace: 0.2,
}
const leapUp = (arm: Limb): Movement['steps'] => [
  { ...squat, lift: 0 },
  { ...fromSide(0, arm, DOWN), lift: 14 },
]

/** The movement of each exercise that people do before the camera. The keys are the names of the exercises' pages. */
export const EXERCISES: Record<string, Movement> = {
  jump6: skip,
  childJump6: skip,
  jump3: { steps: [fromFront([8, 4], DOWN), fromFront([165, 168], [22, 22])], start: fromFront([135, 135], DOWN) },
  jump5: { steps: [fromFront([4, 2], DOWN), fromFront([150, 240], [22, 22])], start: fromFront([150, 205], DOWN) },
  jump7: { steps: leapUp([0, 0]), start: ready },
  leapfrog: { steps: leapUp([150, 160]), start: fromSide(0, DOWN, DOWN) },
  exhibitionJump: {
    steps: [
      { ...fromFront([20, 10], [34, -16]), lift: 0 },
      { ...fromFront(LEVEL, DOWN), lift: 14 },
    ],
    start: stand,
  },

  shoulderKnee3: { steps: [standLevel, squat], start: ready, pace: 0.8 },
  shoulderKnee: {
    steps: [fromSide(0, [-30, 50], [86, -8], [40, 120], DOWN), fromSide(0, [40, 120], DOWN, [-30, 50], [86, -8])],
    start: fromSide(0, DOWN, DOWN),
  },
  beforeTheKickL: {
    steps: [fromSide(0, [30, 40], DOWN), fromSide(0, [30, 40], [62, 60], [30, 40], DOWN)],
    start: ready,
  },
  beforeTheKickR: {
    steps: [fromSide(0, [30, 40], DOWN), fromSide(0, [30, 40], [62, 60], [30, 40], DOWN)],
    start: ready,
    mirrored: true,
  },
  leftKnee: { steps: [stand, fromFront(HANGING, [48, -48], HANGING, DOWN)] },
  rightKnee: { steps: [stand, fromFront(HANGING, DOWN, HANGING, [48, -48])] },
  sideFlatLift: { steps: [fromFront(LEVEL, DOWN), fromFront(LEVEL, [34, 34], LEVEL, DOWN)], start: stand },
  sideFlatRight: { steps: [fromFront(LEVEL, DOWN), fromFront(LEVEL, DOWN, LEVEL, [34, 34])], start: stand },
  bodyLateralFlexion: {
    steps: [
      { ...fromFront(LEVEL, DOWN), sway: 0 },
      { ...fromFront([196, 206], DOWN, [20, 10]), sway: 36 },
    ],
    start: stand,
    pace: 0.9,
  },
  squatTwist: {
    steps: [
      { ...fromFront([100, 170], [72, -50]), sway: 0 },
      { ...fromFront([150, 150], DOWN, [190, 190]), sway: 44 },
    ],
    start: stand,
    pace: 0.9,
  },

  abdominalRoll: { steps: [fromSide(-88, FLAT, KNEES_UP), fromSide(-46, [100, 96], KNEES_UP)], pace: 0.8, ...supine },
  sitUps: { steps: [fromSide(-88, [-150, -40], KNEES_UP), fromSide(-4, [60, 70], KNEES_UP)], pace: 0.9, ...supine },
  shoulder: {
    steps: [fromSide(72, [14, 14], [-70, -71]), fromSide(84, [-70, 44], [-82, -83])],
    pace: 0.8,
    onSide: true,
  },
  alternateLeg: {
    steps: [
      fromSide(-88, FLAT, FLAT),
      fromSide(-88, FLAT, [146, 146], FLAT, FLAT),
      fromSide(-88, FLAT, FLAT),
      fromSide(-88, FLAT, FLAT, FLAT, [146, 146]),
    ],
    ...supine,
  },
  legExtensions: { steps: [fromSide(-88, FLAT, FLAT), fromSide(-88, FLAT, [176, 60])], pace: 0.8, ...supine },
  sideBrace: {
    steps: [fromFront(HANGING, [-7, -7], [80, 0]), fromFront(HANGING, [50, 50], [80, 0], [-7, -7])],
    pace: 0.8,
    lies: true,
    propped: true,
  },

  hand: { steps: [fromSide(128, DOWN, DOWN)] },
  horseStep: { steps: [fromSide(10, [88, 90], [62, -20])], start: ready },
  oneLeg: { steps: [fromFront([84, 84], DOWN, [84, 84], [52, -44])] },
  standingChest: { steps: [fromFront([84, 100], DOWN)], start: stand },
  stretchShoulders: { steps: [fromFront([164, 176], DOWN)], start: stand },
  triangularStretchingLeft: { steps: [{ ...fromFront([66, 66], [28, 28], [114, 114]), sway: -24 }], start: stand },
  triangularStretchingRight: { steps: [{ ...fromFront([114, 114], [28, 28], [66, 66]), sway: 24 }], start: stand },
  hipBridge: {
    steps: [{ ...fromSide(-115, [104, 104], [115, 24]), head: -84 }],
    start: fromSide(-88, FLAT, KNEES_UP),
    ...supine,
  },
  support: { steps: [fromSide(90, [-12, 88], [-74, -76])], onSide: true },
  sittingForward: { steps: [fromSide(48, [70, 74], [90, 89])], onSide: true },
}
