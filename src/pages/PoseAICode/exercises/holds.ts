import {
  armAngle,
  armSpreadAngle,
  bodyAngle,
  both,
  either,
  elbowAngle,
  hipAngle,
  includedAngle,
  isStraight,
  kneeAngle,
  shoulderAngle,
  type Body,
  type Side,
} from '../body'
import { hold, type CountingRule } from '../rules'
import type { Exercise } from './exercise'
import { hipsAreLow, liesWithKneesBent, ready, straight, trunkSlope, within } from './postures'

/** Whether the user bends over straight legs, with the hands past the knees. */
const reachesFeet = (body: Body) =>
  both(body, side => bodyAngle(side) <= 80 && kneeAngle(side) > 140 && isPastKnee(side))
const isPastKnee = ({ wrist, knee, ankle }: Side) => wrist.y > knee.y === ankle.y > knee.y

/** Whether a foot is lifted at least half way to the other leg's knee. Feet at exactly the same height pass, too. */
function footIsUp({ left, right }: Body) {
  const [stands, lifted] = right.ankle.y > left.ankle.y ? [right, left] : [left, right]
  return stands.ankle.y === lifted.ankle.y || lifted.ankle.y <= (stands.knee.y + stands.ankle.y) / 2
}

/** Whether the user stands on one leg with the arms held out. */
const standsOnOneLeg = (body: Body) => armAngle(body.right) >= 60 && armAngle(body.left) > 60 && footIsUp(body)

/** Whether the user holds a plank. One side is enough: it hides the other from the camera. */
const planks = (body: Body) =>
  either(
    body,
    side =>
      within(kneeAngle(side), 160, 180) &&
      within(elbowAngle(side), 60, 110) &&
      within(includedAngle(side.elbow, side.shoulder, side.hip), 45, 90) &&
      // Excludes a user who stands with a hand on the hip: all other angles are the same as in a plank.
      includedAngle(side.elbow, side.wrist, side.hip) > 90,
  ) && body.whole

/**
 * Counts the seconds of a horse stance, even if the knees aren't bent far. To a phone on the floor, close to the user,
 * the hips look low even at the start, while the user stands: they must then be lower to count.
 */
const horseStance: CountingRule = start => {
  const limit = hipsAreLow(start, 0.9) ? 0.7 : 0.8
  return hold(body => ready(body) && hipsAreLow(body, limit) && !hipsAreLow(body, 0))(start)
}

const outAndStraight = (angle: number, from: number) => angle >= from && angle < 180

const triangle = (side: 'left' | 'right', project_id: number, title: string, voice: string): Exercise => ({
  project_id,
  title,
  dankcal: 0.43,
  start: straight,
  rule: hold(
    ({ left, right, [side]: { hip } }) =>
      includedAngle(hip, left.knee, right.knee) > 40 &&
      armSpreadAngle(left, right) > 150 &&
      armSpreadAngle(right, left) > 150,
  ),
  outline: 'people.png',
  voice,
})

export const holds = {
  hand: {
    project_id: 5,
    title: '弯腰触地',
    dankcal: 0.27,
    start: body => reachesFeet(body) && body.whole,
    rule: hold(body => reachesFeet(body) && body.whole),
    outline: '4115.png',
    voice: 'hand',
  },
  horseStep: {
    project_id: 53,
    title: '侧身蹲马步',
    dankcal: 0.43,
    start: ready,
    rule: horseStance,
    outline: 'p4.png',
    voice: 'horseStep',
    strict: true,
  },
  oneLeg: {
    project_id: 51,
    title: '闭眼单腿站立',
    dankcal: 0.18,
    start: standsOnOneLeg,
    rule: hold(standsOnOneLeg, { atOnce: true }),
    outline: 'bi.png',
    voice: 'oneLeg',
    growsOn: ['unseen'],
    testItem: true,
  },
  standingChest: {
    project_id: 33,
    title: '站姿扩胸',
    dankcal: 0.24,
    start: straight,
    rule: hold(
      body =>
        outAndStraight(armSpreadAngle(body.left, body.right), 165) &&
        outAndStraight(armSpreadAngle(body.right, body.left), 165) &&
        isStraight(body, 'knee') &&
        body.whole,
    ),
    outline: 'people.png',
    voice: 'standing',
  },
  stretchShoulders: {
    project_id: 43,
    title: '肩背部拉伸',
    dankcal: 0.18,
    start: straight,
    rule: hold(
      body => both(body, side => outAndStraight(shoulderAngle(side), 160)) && isStraight(body, 'knee') && body.whole,
    ),
    outline: 'people.png',
    voice: 'stretchShoulder',
  },

  triangularStretchingLeft: triangle('left', 45, '三角式左拉伸', 'triangularL'),
  triangularStretchingRight: triangle('right', 46, '三角式右拉伸', 'triangularR'),

  hipBridge: {
    project_id: 54,
    title: '臀桥',
    dankcal: 0.39,
    start: liesWithKneesBent,
    rule: hold(
      // If the feet are far from the body, the hip angle is 150 even with the hip on the floor. So the trunk must slope,
      // too. The knees may be more open than at the start, as lifting the hip opens them.
      body => hipAngle(body.left) >= 150 && trunkSlope(body) > 100 && kneeAngle(body.left) <= 140 && body.whole,
      { atOnce: true },
    ),
    outline: 'people6.png',
    voice: 'hipBridge',
    onSide: true,
  },
  support: {
    project_id: 29,
    title: '平板支撑',
    dankcal: 0.45,
    start: planks,
    rule: hold(planks),
    outline: 'people5.png',
    voice: 'support',
    onSide: true,
    testItem: true,
  },
  sittingForward: {
    title: '坐姿体前屈',
    dankcal: 0.18,
    start: reachesFeet,
    rule: hold(body => both(body, side => kneeAngle(side) >= 160), { atOnce: true }),
    outline: 'people7.png',
    voice: 'sittingForward',
    quitTitle: '是否放弃训练录制',
    onSide: true,
    bare: true,
    testItem: true,
  },
} satisfies Record<string, Exercise>
