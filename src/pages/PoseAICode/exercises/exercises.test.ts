import { expect, test, vi } from 'vitest'
import { seenBy } from '../../../../drawing/camera-view'
import { EXERCISES } from '../../../../drawing/exercises'
import { POSES, type Pose } from '../../../../drawing/athlete'
import type { FrontPose } from '../../../../drawing/front'
import { firstPostureOf, blend, stepAt, type Movement, type Step } from '../../../../drawing/movement'
import { OUTLINES } from '../../../../drawing/outline'
import type { PoseFrame } from '@/platform/pose'
import { bodyOf } from '../body'
import { rope } from '../rules'
import { exercises } from '.'

/**
 * Returns a function that plays the movement from one second to another and returns how often the exercise has counted.
 * `rate` is in frames per second.
 */
function countsOf(name: string, movement: Movement, change: Change = frame => frame, rate = 30) {
  const { start = movement.steps[0] } = movement
  const judge = exercises[name].rule(bodyOf(change(seenBy(start, movement), 0)))
  return (from: number, to: number) => {
    let counts = 0
    for (let index = from * rate; index < to * rate; index++) {
      const frame = change(seenBy(stepAt(movement, index / rate), movement), index)
      const moment = { now: index * (1000 / rate), second: Math.floor(index / rate) }
      if (judge(bodyOf(frame), moment) === 'count') counts++
    }
    return counts
  }
}

/** Exercises that count once for each leg: twice in each round of the movement. */
const COUNT_EITHER_LEG = ['shoulderKnee', 'alternateLeg']

const cases = Object.entries(EXERCISES).map(([name, movement]) => {
  const { steps, pace = 0.5 } = movement
  const isHeld = steps.length === 1
  return { name, movement, loop: isHeld ? 1 : steps.length * pace, isHeld }
})

test('every exercise has its demonstration', () => {
  expect(Object.keys(EXERCISES).sort()).toEqual(Object.keys(exercises).sort())
})

test.each(cases)('exercise $name recognises a user who takes the posture of the outline on the screen', ({ name }) => {
  const drawn = firstPostureOf(EXERCISES[OUTLINES[exercises[name].outline]])
  expect(exercises[name].start?.(bodyOf(seenBy(drawn.steps[0], drawn))) ?? true).toBe(true)
})

test.each(cases.filter(({ movement }) => movement.onSide))(
  'exercise $name recognises a user whose head is on the other side of the picture',
  ({ name, movement }) => {
    const { start = movement.steps[0], mirrored } = movement
    const seen = bodyOf(seenBy(start, { ...movement, mirrored: mirrored ? undefined : true }))
    expect(exercises[name].start?.(seen) ?? true).toBe(true)
  },
)

test.each(['shoulderKnee3', 'jump7', 'horseStep'])(
  'exercise %s recognises a user who faces the phone and stretches the arms towards it',
  name => {
    const [stands] = EXERCISES.leftKnee.steps
    const frame = seenBy(stands, EXERCISES.leftKnee)
    const withArms = (lift: number) =>
      bodyOf(frame.map((point, index) => (index > 12 && index < 23 ? { ...point, y: frame[11].y - lift } : point)))
    // The hands seem to be higher than the shoulders if the phone stands on the floor.
    for (const lift of [-40, 0, 100]) expect(exercises[name].start?.(withArms(lift))).toBe(true)
    expect(exercises[name].start?.(bodyOf(frame))).toBe(false)
  },
)

test('recognises a user who stands on one leg with the arms not quite level', () => {
  const [step] = EXERCISES.oneLeg.steps as readonly FrontPose[]
  for (const angle of [75, 105]) {
    const arm = [angle, angle] as const
    const seen = bodyOf(seenBy({ ...step, arms: [arm, arm] }, EXERCISES.oneLeg))
    expect(exercises.oneLeg.start?.(seen)).toBe(true)
  }
})

test('recognises a side plank on the left side, too', () => {
  const frame = seenBy(EXERCISES.sideBrace.steps[0], EXERCISES.sideBrace)
  const mirrored = frame.map((_, index) => frame[index < 11 ? index : index % 2 ? index + 1 : index - 1])
  expect(exercises.sideBrace.start?.(bodyOf(mirrored))).toBe(true)
})

test('counts glute bridges of a user who lies with the heels close to the hips', () => {
  const { steps, start, ...lying } = EXERCISES.hipBridge
  const withLegs = (pose: Step, leg: Pose['nearLeg']) => ({ ...(pose as Pose), nearLeg: leg, farLeg: leg })
  const flat = withLegs(start!, [148, 15, 90])
  expect(exercises.hipBridge.start?.(bodyOf(seenBy(flat, EXERCISES.hipBridge)))).toBe(true)
  const lifted = withLegs(steps[0], [122, 5, 90])
  expect(countsOf('hipBridge', { ...lying, start: flat, steps: [lifted] })(0, 5)).toBe(5)
})

test.each<[string, Pose['nearLeg']]>([
  ['bends down to the floor', [50, -15, 90]],
  ['is on hands and knees', [-15, -90, -90]],
])('recognises nobody as lying on the back who %s', (_, leg) => {
  const pose: Pose = { ...POSES.walk, lean: 88, farArm: [0, 0], nearArm: [0, 0], nearLeg: leg, farLeg: leg }
  expect(exercises.sitUps.start?.(bodyOf(seenBy(pose, EXERCISES.shoulder)))).toBe(false)
})

test.each(cases)('exercise $name counts the movement that its demonstration shows', ({ name, movement, loop }) => {
  const { start = movement.steps[0] } = movement
  expect(exercises[name].start?.(bodyOf(seenBy(start, movement))) ?? true).toBe(true)

  const count = countsOf(name, movement)
  count(0, loop)
  expect(count(loop, 6 * loop)).toBe(COUNT_EITHER_LEG.includes(name) ? 10 : 5)
})

type Change = (frame: PoseFrame, index: number) => PoseFrame

const walk: Movement = {
  steps: [POSES.walk, { ...POSES.walk, nearLeg: POSES.walk.farLeg, farLeg: POSES.walk.nearLeg }],
}
const pass: Change = (frame, index) => frame.map(point => ({ ...point, x: point.x + 20 * index }))
const hideHand: Change = frame => frame.map((point, index) => (index === 15 ? { ...point, lihood: 0 } : point))
const tremble: Change = (frame, time) =>
  frame.map(({ x, y, lihood }, index) => ({
    x: x + 3 * Math.sin(time * 7 + index),
    y: y + 3 * Math.cos(time * 5 + index),
    lihood,
  }))

/**
 * Exercises that may mistake walking for their movement: they need only legs apart, straight knees, or raised
 * shoulders.
 */
const mayCountWalkers = ['sideBrace', 'sittingForward', 'abdominalRoll', 'sitUps']

test.each(cases)(
  'exercise $name counts whole movements only, even if the body trembles',
  ({ name, movement, loop, isHeld }) => {
    const { start = movement.steps[0], steps } = movement
    const [first, ...others] = steps.map(step => blend(start, step, 0.25))
    // Rope skipping isn't tested here, as any low skip counts. Nor are postures that are held from the start.
    if (exercises[name].rule !== rope && !(isHeld && start === steps[0]))
      expect(countsOf(name, { ...movement, steps: [first, ...others] })(0, 5 * loop)).toBe(0)

    if (!mayCountWalkers.includes(name)) expect(countsOf(name, { ...walk, start }, pass)(0, 5)).toBe(0)

    const count = countsOf(name, movement, tremble)
    count(0, 1.15 * loop)
    expect(count(1.15 * loop, 6.15 * loop)).toBe(COUNT_EITHER_LEG.includes(name) ? 10 : 5)
  },
)

test.each(cases.filter(({ isHeld }) => !isHeld))(
  'exercise $name counts at least 17 of 20 movements on a slow phone',
  ({ name, movement, loop }) => {
    for (const rate of [6, 7, 9, 12]) {
      const count = countsOf(name, movement, undefined, rate)
      count(0, loop)
      const counts = count(loop, (COUNT_EITHER_LEG.includes(name) ? 11 : 21) * loop)
      expect(counts, `${rate} pictures a second`).toBeGreaterThanOrEqual(17)
      expect(counts, `${rate} pictures a second`).toBeLessThanOrEqual(20)
    }
  },
)

test('counts leg lifts in a side plank from a smaller height on iPhones than on other phones', () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  const { steps, ...lying } = EXERCISES.sideBrace
  const low = blend(steps[0], steps[1]!, 0.3)
  const movement: Movement = { ...lying, steps: [steps[0], low, blend(steps[0], low, 0.8), low] }
  expect(countsOf('sideBrace', movement)(0, 4 * movement.pace!)).toBe(1)
  vi.restoreAllMocks()
  expect(countsOf('sideBrace', movement)(0, 4 * movement.pace!)).toBe(0)
})

/** The movement of somebody with feet apart and broad shoulders; `change` widens the shoulders in each frame. */
function asBuilt(movement: Movement, feet: number, shoulders: number) {
  const setApart = (step: Step): Step =>
    'lean' in step ? step : { ...step, legs: [standing(step.legs[0], feet), standing(step.legs[1], feet)] }
  const [first, ...others] = movement.steps
  const change: Change = frame => {
    const [x, y] = (['x', 'y'] as const).map(axis => ((frame[11][axis] - frame[12][axis]) * shoulders) / 2)
    const arms = (point: number) => (point < 11 || point > 22 ? 0 : point % 2 ? 1 : -1)
    return frame.map((point, index) => ({
      ...point,
      x: point.x + arms(index) * x,
      y: point.y + arms(index) * y,
    }))
  }
  return {
    change,
    movement: {
      ...movement,
      steps: [setApart(first), ...others.map(setApart)] as const,
      start: movement.start && setApart(movement.start),
    },
  }
}
const standing = ([upper, lower]: readonly [number, number], feet: number) =>
  upper === -2 && lower === -2 ? ([upper + feet, lower + feet] as const) : ([upper, lower] as const)

const fromFront = cases.filter(({ movement }) => !('lean' in movement.steps[0]))

test.each(fromFront)(
  'exercise $name also counts for users with broad shoulders or feet apart',
  ({ name, movement, loop }) => {
    for (const [feet, shoulders] of [
      [0, 0.25],
      [7, 0],
      [7, 0.25],
    ]) {
      const built = asBuilt(movement, feet, shoulders)
      const { start = built.movement.steps[0] } = built.movement
      const seen = bodyOf(built.change(seenBy(start, built.movement), 0))
      expect(exercises[name].start?.(seen) ?? true).toBe(true)
      const count = countsOf(name, built.movement, built.change)
      count(0, loop)
      expect(count(loop, 6 * loop)).toBe(5)
    }
  },
)

test('counts no jumping jack if a user with their feet apart moves only the arms', () => {
  const { steps, start } = EXERCISES.jump3
  const { change, movement } = asBuilt({ steps: [start!, steps[0]] }, 7, 0.25)
  expect(countsOf('jump3', movement, change)(0, 5)).toBe(0)
})

test('counts jumping jacks of a user who was recognised in the middle of a jump', () => {
  const { steps } = EXERCISES.jump3
  const start = blend(steps[0], steps[1]!, 0.8)
  expect(countsOf('jump3', { steps, start })(0, 5)).toBe(5)
})

test('counts a lifted leg once, even if the camera confuses it with the other leg for a moment', () => {
  const { steps, pace = 0.5 } = EXERCISES.alternateLeg
  const swap: Change = (frame, index) =>
    index % 10 > 7 ? frame.map((point, at) => (at > 24 ? frame[at + (at % 2 ? 1 : -1)] : point)) : frame
  expect(countsOf('alternateLeg', EXERCISES.alternateLeg, swap)(0, 5 * steps.length * pace)).toBe(10)
})

test('counts no leg lifts while the whole body moves through the picture', () => {
  expect(countsOf('alternateLeg', EXERCISES.alternateLeg, pass)(0, 5)).toBe(0)
})

test('counts a glute bridge with the feet far out only while the hips are lifted', () => {
  const { steps, start, ...lying } = EXERCISES.hipBridge
  const [bridge, floor] = [steps[0], start].map(step => step as Pose)
  const withLegs = (pose: Pose, leg: Pose['nearLeg']): Pose => ({ ...pose, nearLeg: leg, farLeg: leg })
  const flat = withLegs(floor, [115, 65, 90])
  const lifted = withLegs({ ...bridge, lean: -108 }, [108, 65, 90])
  expect(countsOf('hipBridge', { ...lying, start: flat, steps: [flat] })(0, 5)).toBe(0)
  expect(countsOf('hipBridge', { ...lying, start: floor, steps: [withLegs(floor, [110, 65, 90])] })(0, 5)).toBe(0)
  expect(countsOf('hipBridge', { ...lying, start: flat, steps: [lifted] })(0, 5)).toBe(5)
})

test('counts a plank with the elbows a little ahead of the shoulders', () => {
  const { steps, ...lying } = EXERCISES.support
  const arm = [10, 88] as const
  const plank: Pose = { ...(steps[0] as Pose), nearArm: arm, farArm: arm }
  expect(countsOf('support', { ...lying, steps: [plank] })(0, 6)).toBe(5)
})

test('counts no plank while the user stands with a hand on the hip', () => {
  const hanging = [2, 2] as const
  const onHip = [58, -50] as const
  const seconds = (...arms: FrontPose['arms']) =>
    countsOf('support', { steps: [{ arms, legs: [hanging, hanging] }] })(0, 5)
  expect([seconds(onHip, hanging), seconds(hanging, onHip)]).toEqual([0, 0])
})

test.each(cases)('exercise $name needs both hands in view, unless it uses no hands', ({ name, movement, loop }) => {
  const needsNoHands = ['shoulder', 'squatTwist', 'oneLeg', 'sittingForward'].includes(name) || /^triangular/.test(name)
  expect(countsOf(name, movement, hideHand)(0, 5 * loop) > 0).toBe(needsNoHands)
})

const swapLegs: Change = frame =>
  frame.map((point, index) => (index < 23 ? point : frame[index % 2 ? index + 1 : index - 1]))
const seeOneLeg: Change = (frame, index) => (frame[25].y <= frame[26].y ? frame : swapLegs(frame, index))
const mixUpLegs: Change = (frame, index) => (index % 4 ? frame : swapLegs(frame, index))
/** The frame as if both knees were bent towards the camera, so that the legs look straight. */
const bendForward: Change = frame =>
  frame.map((point, index) => {
    const isKnee = index === 25 || index === 26
    return isKnee ? { ...point, x: (frame[index - 2].x + frame[index + 2].x) / 2 } : point
  })

/** Changes a frame like `bendForward`, and also raises each shoulder whose hand is above the hips. */
const liftShoulders: Change = (frame, time) =>
  bendForward(frame, time).map((point, index) => {
    const isRaised = (index === 11 || index === 12) && frame[index + 4].y < frame[23].y
    return isRaised ? { ...point, y: point.y - 40 } : point
  })
/** The frame as a phone on the floor sees it: the thighs are further away than the shins, and look shorter. */
const seeFromFloor: Change = frame => {
  const thigh = frame[25].y - frame[23].y
  return frame.map((point, index) => (index < 25 ? { ...point, y: point.y + thigh / 4 } : point))
}
const missElbow: Change = frame => frame.map((point, index) => (index === 14 ? frame[12] : point))
/** The frame as if one elbow pointed towards the camera, so that it seems to be nearer to the hand. */
const pointElbow: Change = frame =>
  frame.map((point, index) => {
    const hand = frame[15]
    return index === 13 ? { ...point, x: (3 * point.x + hand.x) / 4, y: (3 * point.y + hand.y) / 4 } : point
  })

test.each([
  ['shoulderKnee', seeOneLeg, 10],
  ['shoulderKnee3', bendForward, 5],
  ['jump7', seeFromFloor, 5],
  ['horseStep', bendForward, 5],
  ['beforeTheKickL', mixUpLegs, 5],
  ['beforeTheKickR', mixUpLegs, 5],
  ['exhibitionJump', bendForward, 5],
  ['exhibitionJump', liftShoulders, 5],
  ['squatTwist', bendForward, 5],
  ['support', missElbow, 5],
  ['shoulder', pointElbow, 5],
])('exercise %s counts correctly even if the camera misjudges parts of the body', (name, change, counts) => {
  const { loop, movement } = cases.find(each => each.name === name)!
  const count = countsOf(name, movement, change)
  count(0, loop)
  expect(count(loop, 6 * loop)).toBe(counts)
})

test('counts a high horse stance, but none while the user only stands in front of a phone on the floor', () => {
  const { steps, start } = EXERCISES.horseStep
  const high = blend(start!, steps[0], 0.6)
  expect(countsOf('horseStep', { steps: [high], start })(0, 5)).toBe(4)
  expect(countsOf('horseStep', { steps: [start!] }, seeFromFloor)(0, 5)).toBe(0)
})

test('counts a knee that is raised towards the camera only if it comes up high enough', () => {
  const standing: Movement = { steps: [EXERCISES.leftKnee.steps[0]] }
  const lift = (share: number): Change => {
    const rise = (index: number) => (share * (1 - Math.cos((index * Math.PI) / 15))) / 2
    return (frame, time) =>
      frame.map((point, index) =>
        index === 25 || index === 27 ? { ...point, y: point.y - rise(time) * (frame[25].y - frame[23].y) } : point,
      )
  }
  expect(countsOf('leftKnee', standing, lift(0.8))(0, 5)).toBe(5)
  expect(countsOf('leftKnee', standing, lift(0.3))(0, 5)).toBe(0)
})

test('counts no push-ups while the user only stands up and gets down again', () => {
  const [plank] = EXERCISES.shoulder.steps
  const standing: Pose = { ...POSES.walk, farArm: [0, 0], nearArm: [0, 0] }
  const drinking: Pose = { ...standing, nearArm: [20, 150] }
  for (const rest of [standing, drinking])
    expect(countsOf('shoulder', { ...EXERCISES.shoulder, steps: [plank, standing, rest, standing] })(0, 8)).toBe(0)
})

test('counts no rope skips while the user walks towards the phone', () => {
  const { movement, loop } = cases.find(({ name }) => name === 'jump6')!
  const comeNearer: Change = (frame, time) =>
    frame.map(({ x, y, lihood }) => ({ x: x * (1 + time / 150), y: y * (1 + time / 150), lihood }))
  const count = countsOf('jump6', movement, comeNearer)
  count(0, loop)
  expect(count(loop, 6 * loop)).toBe(0)
})

test.each(['jump5', 'leapfrog'])("exercise %s doesn't start while the feet are out of view", name => {
  const { start = EXERCISES[name].steps[0] } = EXERCISES[name]
  const withoutFeet = seenBy(start, EXERCISES[name]).map((point, index) =>
    index > 26 ? { ...point, lihood: 0 } : point,
  )
  expect(exercises[name].start?.(bodyOf(withoutFeet)) ?? true).toBe(false)
})
