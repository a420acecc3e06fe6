import { os, type Os } from '@/platform/system'
import {
  armAngle,
  both,
  either,
  elbowAngle,
  hipAngle,
  includedAngle,
  isStraight,
  kneeAngle,
  mean,
  shoulderAngle,
  type Body,
} from '../body'
import { swing, type CountingRule } from '../rules'
import type { Exercise } from './exercise'
import { liesWithKneesBent, within } from './postures'

const liesOnBack = (body: Body) => liesWithKneesBent(body) && body.whole
const liesStraight = ({ right, whole }: Body) => hipAngle(right) >= 170 && whole

/** Angle by which the trunk has risen about the hip since the start. */
const trunkLift = ({ right }: Body, { right: { hip, shoulder } }: Body) => includedAngle(hip, shoulder, right.shoulder)

/** How far the left thigh is lifted above the right one; below 0 it is the other way round. */
const legsApart = ({ left, right: { hip, shoulder, knee } }: Body) =>
  includedAngle(hip, shoulder, knee) - includedAngle(hip, shoulder, left.knee)

/** Shortest time between two lifts. Faster ones are errors: the camera often takes one leg for the other behind it. */
const MIN_LIFT_MS = 500

/**
 * Counts each lifted leg. Between two counts, both legs must have been level. A change to the other leg proves that,
 * too, even if a slow phone has missed the moment. The trunk must still lie on the floor, as the legs of a user who
 * gets up and walks are apart, too.
 */
const liftLegs: CountingRule = start => {
  let lying = start
  let isLevel = false
  let lifted = 0
  let countedAt = -Infinity
  return (body, { now }) => {
    const apart = legsApart(body)
    if (Math.abs(apart) < 10) lying = body
    isLevel ||= lying === body || apart * lifted < 0
    if (!isLevel || Math.abs(apart) < 30 || trunkLift(body, lying) > 10) return 'miss'
    if (now - countedAt < MIN_LIFT_MS || !body.whole) return 'miss'
    isLevel = false
    lifted = apart
    countedAt = now
    return 'count'
  }
}

const feetApart = ({ left, right }: Body) => includedAngle(right.hip, left.ankle, right.ankle)

/**
 * When a leg counts as lifted, and as down again. On an iPhone, a small lift is enough. Angles in between change
 * nothing, so that a trembling leg counts only once.
 */
const LIFT_LIMITS: Record<Os, { isUp(angle: number): boolean; isDown(angle: number): boolean }> = {
  android: { isUp: angle => angle > 40, isDown: angle => angle < 10 },
  ios: { isUp: angle => angle >= 10, isDown: angle => angle < 6 },
}

export const floor = {
  abdominalRoll: {
    project_id: 31,
    title: '卷腹',
    label: '卷腹摸膝',
    dankcal: 0.2,
    start: liesOnBack,
    rule: swing({
      counts: (body, start) => trunkLift(body, start) > 30 && body.whole,
      arms: (body, start) => trunkLift(body, start) < 30,
    }),
    outline: 'people6.png',
    voice: 'abdominalRoll',
    quitTitle: '是否放弃训练录制',
    growsOn: ['arm'],
    onSide: true,
  },
  sitUps: {
    project_id: 30,
    title: '仰卧起坐',
    dankcal: 0.13,
    start: liesOnBack,
    rule: swing({
      counts: (body, start) => trunkLift(body, start) > 70 && body.whole,
      arms: (body, start) => trunkLift(body, start) < 20,
    }),
    outline: 'people6.png',
    voice: 'sitUps',
    onSide: true,
  },

  shoulder: {
    project_id: 8,
    title: '俯卧撑',
    dankcal: 0.4,
    start: body =>
      both(body, side => within(armAngle(side), 55, 100)) && within(kneeAngle(body.left), 160, 180) && body.whole,
    rule: swing({
      counts: body => both(body, side => shoulderAngle(side) > 45),
      // If the elbows point outwards, only one arm seems to come close to the trunk. Both elbows must be bent, as an arm
      // of a user who stands up, perhaps to drink, hangs beside the trunk, too.
      arms: body => mean(body, shoulderAngle) < 30 && both(body, side => elbowAngle(side) < 130),
      armFirst: true,
    }),
    outline: '4113.png',
    voice: 'shoulder',
    growsOn: ['arm'],
    onSide: true,
    testItem: true,
  },

  alternateLeg: {
    project_id: 35,
    title: '仰卧交替抬腿',
    dankcal: 0.35,
    start: liesStraight,
    rule: liftLegs,
    outline: 'lying.png',
    voice: 'alternateLeg',
    growsOn: ['unseen'],
    onSide: true,
  },
  legExtensions: {
    project_id: 37,
    title: '仰卧腿屈伸',
    dankcal: 0.35,
    start: liesStraight,
    rule: swing({
      counts: ({ right, whole }) => hipAngle(right) > 70 && hipAngle(right) < 110 && whole,
      arms: ({ right }) => hipAngle(right) > 145,
      armFirst: true,
    }),
    outline: 'lying.png',
    voice: 'legExtensions',
    onSide: true,
    faceless: true,
  },
  sideBrace: {
    project_id: 34,
    title: '侧支撑抬腿',
    dankcal: 0.5,
    start: body => isStraight(body, 'ankle') && either(body, side => shoulderAngle(side) > 45),
    rule: swing({
      counts: body => LIFT_LIMITS[os()].isUp(feetApart(body)) && body.whole,
      arms: body => LIFT_LIMITS[os()].isDown(feetApart(body)),
    }),
    outline: 'sideBrace.png',
    voice: 'sideBrace',
    growsOn: ['unseen'],
    onSide: true,
  },
} satisfies Record<string, Exercise>
