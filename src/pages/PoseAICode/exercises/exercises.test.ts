import { expect, test } from 'vitest'
import { seenBy } from '../../../../drawing/camera-view'
import { EXERCISES } from '../../../../drawing/exercises'
import { POSES } from '../../../../drawing/athlete'
import { beginningOf, blend, stepAt, type Movement } from '../../../../drawing/movement'
import { OUTLINES } from '../../../../drawing/outline'
import type { PoseFrame } from '@/platform/pose'
import { bodyOf } from '../body'
import { rope } from '../rules'
import { exercises } from '.'

/** How often the exercise counts in each second of a movement, at the camera's 30 frames a second. */
function countsOf(name: string, movement: Movement, change: Change = frame => frame) {
  const { start = movement.steps[0] } = movement
  const judge = exercises[name].rule(bodyOf(seenBy(start, movement)))
  return (from: number, to: number) => {
    let counts = 0
    for (let index = from * 30; index < to * 30; index++) {
      const frame = change(seenBy(stepAt(movement, index / 30), movement), index)
      const moment = { now: index * (1000 / 30), seconds: Math.floor(index / 30) % 60 }
      if (judge(bodyOf(frame), moment) === 'count') counts++
    }
    return counts
  }
}

/** These count with either leg. */
const TWICE = ['shoulderKnee', 'alternateLeg']

const cases = Object.entries(EXERCISES).map(([name, movement]) => {
  const { steps, pace = 0.5 } = movement
  const isHeld = steps.length === 1
  return { name, movement, loop: isHeld ? 1 : steps.length * pace, isHeld }
})

test('every exercise has its demonstration', () => {
  expect(Object.keys(EXERCISES).sort()).toEqual(Object.keys(exercises).sort())
})

test.each(cases)('whoever stands in the outline of $name is recognised', ({ name }) => {
  const drawn = beginningOf(EXERCISES[OUTLINES[exercises[name].outline]])
  expect(exercises[name].start?.(bodyOf(seenBy(drawn.steps[0], drawn))) ?? true).toBe(true)
})

test.each(cases)('$name counts what its demonstration shows', ({ name, movement, loop }) => {
  const { start = movement.steps[0] } = movement
  expect(exercises[name].start?.(bodyOf(seenBy(start, movement))) ?? true).toBe(true)

  const count = countsOf(name, movement)
  count(0, loop)
  expect(count(loop, 6 * loop)).toBe(TWICE.includes(name) ? 10 : 5)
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

/** Legs apart, straight knees, or shoulders away from where they lay: a walker has that too. */
const asksLittle = ['sideBrace', 'sittingForward', 'abdominalRoll', 'sitUps']

test.each(cases)(
  '$name counts no half movement and no walker, and a trembling body as often',
  ({ name, movement, loop, isHeld }) => {
    const { start = movement.steps[0], steps } = movement
    const [first, ...others] = steps.map(step => blend(start, step, 0.25))
    // Any skip is one, however low; some postures are held from the start.
    if (exercises[name].rule !== rope && !(isHeld && start === steps[0]))
      expect(countsOf(name, { ...movement, steps: [first, ...others] })(0, 5 * loop)).toBe(0)

    if (!asksLittle.includes(name)) expect(countsOf(name, { ...walk, start }, pass)(0, 5)).toBe(0)

    const count = countsOf(name, movement, tremble)
    count(0, 1.15 * loop)
    expect(count(1.15 * loop, 6.15 * loop)).toBe(TWICE.includes(name) ? 10 : 5)
  },
)

test.each(cases)('$name needs the whole body where it must', ({ name, movement, loop }) => {
  const needsNoHands = ['shoulder', 'squatTwist', 'oneLeg', 'sittingForward'].includes(name)
  expect(countsOf(name, movement, hideHand)(0, 5 * loop) > 0).toBe(needsNoHands)
})
