import {
  armSpreadAngle,
  bodyAngle,
  both,
  either,
  hipAngle,
  includedAngle,
  isStraight,
  kneeAngle,
  legToTrunkRatio,
  trunkHeight,
  type Body,
  type Side,
} from '../body'
import { swing, type CountingRule } from '../rules'
import type { Exercise } from './exercise'
import { hipsAreLow, ready, straight } from './postures'

type SideName = 'left' | 'right'
const otherSide = { left: 'right', right: 'left' } as const

const HIGH_KNEE_SHARE = 0.4

/** Whether a knee is higher than the standing leg's, by at least this share of the thigh. */
const isUp = (lifted: Side, { hip, knee }: Side, share = HIGH_KNEE_SHARE) =>
  knee.y - lifted.knee.y >= share * (knee.y - hip.y)

/** Whether the user stands sideways to the camera, which may then take one leg for the other. */
const isSideways = (body: Body) => Math.abs(body.left.hip.x - body.right.hip.x) < 0.2 * trunkHeight(body)

/**
 * Whether a user who faces the camera has raised this knee. If the leg looks bent, it is turned outwards: the knee then
 * rises only half as far as in front of the body.
 */
function raisesKnee(body: Body, side: SideName) {
  const [lifted, stands] = [body[side], body[otherSide[side]]]
  const share = kneeAngle(lifted) <= 140 ? HIGH_KNEE_SHARE / 2 : HIGH_KNEE_SHARE
  return isUp(lifted, stands, share) && bodyAngle(stands) >= 160 && !isSideways(body)
}

/**
 * Counts raised knees, left and right in turn, the left one first. If the user stands sideways, the camera can't tell
 * the legs apart: then either knee counts, but only if both were down since the last count.
 */
const highKnees: CountingRule = () => {
  let next: SideName = 'left'
  let wereLevel = false
  return body => {
    const { left, right, whole } = body
    const lifted = isUp(left, right) ? 'left' : isUp(right, left) ? 'right' : undefined
    wereLevel ||= !isUp(left, right, 0.25) && !isUp(right, left, 0.25)
    const isDue = lifted === next || (wereLevel && isSideways(body))
    if (!lifted || !isDue || kneeAngle(body[otherSide[lifted]]) <= 140 || (next === 'left' && !whole)) return 'miss'
    next = otherSide[lifted]
    wereLevel = false
    return 'count'
  }
}

const kneeRaise = (side: SideName, project_id: number, title: string): Exercise => ({
  project_id,
  title,
  dankcal: 0.15,
  start: straight,
  rule: swing({
    counts: body => raisesKnee(body, side) && body.whole,
    arms: body => !isUp(body[side], body[otherSide[side]], 0.15),
  }),
  outline: 'people.png',
  voice: `${side}Knee`,
  growsOn: ['arm'],
  faceless: true,
})

/** An exercise that lifts one leg while the arm of the other side is held out. */
const legLift = (leg: SideName, project_id: number, title: string, voice: string): Exercise => {
  const arm = (body: Body) => armSpreadAngle(body[otherSide[leg]], body[leg])
  const hip = (body: Body) => hipAngle(body[leg])
  return {
    project_id,
    title,
    dankcal: 0.23,
    start: straight,
    rule: swing({
      // The hip angle is also compared with that at the start: a hanging leg is never quite in line with the shoulder.
      counts: (body, start) => arm(body) > 155 && hip(body) < Math.min(155, hip(start) - 18) && body.whole,
      arms: (body, start) => arm(body) > 165 && hip(body) > Math.min(165, hip(start) - 12),
    }),
    outline: 'people.png',
    voice,
    growsOn: ['arm'],
  }
}

const kick = {
  dankcal: 0.27,
  start: body => either(body, side => hipAngle(side) <= 170) && body.whole,
  outline: 'p4.png',
  growsOn: ['arm'],
  testItem: true,
} satisfies Partial<Exercise>

const isBent = (body: Body) => either(body, side => bodyAngle(side) < 155)
const handAngle = (side: Side, far: Side) => includedAngle(side.shoulder, far.shoulder, side.wrist)
const eitherArm = ({ left, right }: Body, angle: (side: Side, far: Side) => number, test: (angle: number) => boolean) =>
  test(angle(left, right)) || test(angle(right, left))
const leansAside = (body: Body) => isBent(body) && eitherArm(body, handAngle, angle => angle < 130)

export const standing = {
  shoulderKnee3: {
    project_id: 6,
    title: '深蹲',
    dankcal: 0.6,
    start: ready,
    rule: swing({
      counts: body => (kneeAngle(body.right) < 80 || hipsAreLow(body, 0.4)) && body.whole,
      arms: body => kneeAngle(body.right) > 160 && !hipsAreLow(body, 0.7),
    }),
    outline: 'p4.png',
    voice: 'shoulderKnee3',
    growsOn: ['arm'],
    testItem: true,
  },

  shoulderKnee: {
    project_id: 3,
    title: '高抬腿',
    dankcal: 0.3,
    start: straight,
    rule: highKnees,
    outline: 'people.png',
    voice: 'shoulderKnee',
    soundsLast: true,
  },

  beforeTheKickL: {
    ...kick,
    project_id: 47,
    title: '左侧前踢腿',
    rule: swing({
      counts: ({ left, whole }) => hipAngle(left) <= 150 && whole,
      // Both legs must be down: in the middle of a kick, the camera may take one for the other.
      arms: body => both(body, side => hipAngle(side) > 160),
    }),
    voice: 'beforeTheKickL',
  },
  // The hip angle is measured to the ankle, not to the knee: a bent knee alone is no kick.
  beforeTheKickR: {
    ...kick,
    project_id: 48,
    title: '右侧踢腿',
    label: '右侧前踢腿',
    rule: swing({
      counts: ({ right, whole }) => bodyAngle(right) <= 150 && whole,
      arms: body => both(body, side => bodyAngle(side) > 170),
    }),
    voice: 'beforeTheKickR',
  },

  leftKnee: kneeRaise('left', 39, '左侧顶膝'),
  rightKnee: kneeRaise('right', 40, '右侧顶膝'),
  sideFlatLift: legLift('left', 41, '侧平举左抬腿', 'sideFlatLift'),
  sideFlatRight: legLift('right', 42, '侧平举右抬腿', 'sideFlatRight'),

  bodyLateralFlexion: {
    title: '深蹲',
    dankcal: 0.6,
    start: straightAndSeen,
    rule: swing({
      counts: body => leansAside(body) && body.whole,
      // The user must straighten up before the next count: a bend that is held counts only once.
      arms: body =>
        !leansAside(body) &&
        either(body, side => bodyAngle(side) > 153) &&
        eitherArm(body, handAngle, angle => angle > 128),
    }),
    outline: 'people.png',
    prompt: 'judge/keep.mp3',
    bare: true,
    quiet: true,
  },
  squatTwist: {
    project_id: 32,
    title: '深蹲',
    dankcal: 0.67,
    start: straightAndSeen,
    rule: swing({
      counts: (body, start) =>
        legToTrunkRatio(body) > 0.88 * legToTrunkRatio(start) &&
        !isSideways(body) &&
        either(body, side => bodyAngle(side) < 150) &&
        eitherArm(body, armSpreadAngle, angle => angle < 140),
      arms: (body, start) => legToTrunkRatio(body) < 0.82 * legToTrunkRatio(start),
    }),
    outline: 'people.png',
    bare: true,
    quiet: true,
  },
} satisfies Record<string, Exercise>

/**
 * Whether the user stands straight. Face, shoulders and knees must be recognised with certainty, but not hands and
 * feet.
 */
function straightAndSeen(body: Body) {
  const { nose, left, right } = body
  const sure = (...points: { lihood: number }[]) =>
    points.reduce((sum, { lihood }) => sum + lihood, 0) / points.length >= 0.99
  return isStraight(body, 'ankle') && sure(nose, left.shoulder, right.shoulder) && sure(left.knee, right.knee)
}
