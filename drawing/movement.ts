import { athlete, skeleton, type Kit, type Pose } from './athlete'
import { athleteFromFront, frontSkeleton, type FrontPose } from './front'
import { drawing, round, type Picture, type Point } from './svg'

/** A pose on the way; `lift` is how far it is off the ground. */
export type Step = (Pose | FrontPose) & { lift?: number }

export interface Movement {
  /** Step by step and then from the beginning; one step alone is held. */
  steps: readonly [Step, ...Step[]]
  /** How to stand before the first step, where that is another pose. */
  start?: Step
  /** Seconds from one step to the next. */
  pace?: number
  /** The hips stay where they are, not the feet. */
  lies?: true
  /** Looks to the left. */
  mirrored?: true
  /** Seen by a phone that lies on its side, its right edge up. */
  onSide?: true
  /** Faces us, lying on the right side: so does the phone. */
  propped?: true
}

/** The posture to begin from, as an exercise that stays there. */
export const beginningOf = (movement: Movement): Movement => ({
  ...movement,
  steps: [movement.start ?? movement.steps[0]],
})

/** Between two poses of one kind, from the first (0) to the second (1). */
export function blend<Part>(from: Part, to: Part, share: number): Part {
  if (typeof from === 'number' && typeof to === 'number') return (from + (to - from) * share) as Part
  const parts = Object.entries(from as object).map(
    ([name, part]) => [name, blend(part, to[name as keyof Part], share)] as const,
  )
  return (Array.isArray(from) ? parts.map(([, part]) => part) : Object.fromEntries(parts)) as Part
}

/** Where a movement is after so many seconds. */
export function stepAt({ steps, pace = 0.5 }: Movement, seconds: number): Step {
  const at = seconds / pace
  const next = (index: number) => steps[index % steps.length]!
  return blend(next(Math.floor(at)), next(Math.floor(at) + 1), at % 1)
}

export interface Side {
  shoulder: Point
  elbow: Point
  hand: Point
  hip: Point
  knee: Point
  ankle: Point
  toe: Point
}

/** The joints of a pose; the first side is the one on the left of the picture, or away from us. */
export function joints(step: Step): { head: Point; sides: [Side, Side] } {
  if ('lean' in step) {
    const { head, farArm, farLeg, nearArm, nearLeg } = skeleton(step)
    return {
      head,
      sides: [
        { ...farArm, ...farLeg },
        { ...nearArm, ...nearLeg },
      ],
    }
  }
  const { head, arms, legs } = frontSkeleton(step)
  return {
    head,
    sides: [
      { ...arms[0]!, ...legs[0]! },
      { ...arms[1]!, ...legs[1]! },
    ],
  }
}

/** Where the hip is, so that what is lowest lies on the ground at y 0 and the feet stay in their place. */
export function hipOf(step: Step, { lies, mirrored }: Movement): Point {
  const { sides } = joints(step)
  const lowest = Math.max(
    ...sides.flatMap(side => [side.hand, side.hip, side.knee, side.ankle, side.toe].map(([, y]) => y)),
  )
  const feet = lies ? 0 : (sides[0].ankle[0] + sides[1].ankle[0]) / 2
  return [mirrored ? feet : -feet, -lowest - 3 - (step.lift ?? 0)]
}

/** Somebody in a movement after so many seconds, standing or lying on the ground at y 0. */
export function figureAt(movement: Movement, seconds: number, kit?: Kit) {
  const step = stepAt(movement, seconds)
  const [x, y] = hipOf(step, movement)
  const figure = 'lean' in step ? athlete(step, kit) : athleteFromFront(step, kit)
  if (movement.propped) {
    const [, { elbow }] = joints(step).sides
    return `<g transform="translate(0 ${round(-elbow[0] - 3)}) rotate(90)">${figure}</g>`
  }
  return `<g transform="translate(${round(x)} ${round(y)})${movement.mirrored ? ' scale(-1 1)' : ''}">${figure}</g>`
}

/** The middle of the ground that a movement takes. */
export function middleOf(movement: Movement) {
  if (movement.propped) return 0
  const reached = movement.steps.flatMap(step => {
    const { head, sides } = joints(step)
    const [hip] = hipOf(step, movement)
    return [head, ...sides.flatMap(side => [side.hand, side.hip, side.toe])].map(
      ([x]) => hip + (movement.mirrored ? -x : x),
    )
  })
  return (Math.min(...reached) + Math.max(...reached)) / 2
}

const FRAMES = 8
/** No frame reaches into the next one. */
const APART = 300

/** A picture that moves: every frame is drawn once and shown in its turn. */
export function demonstration(movement: Movement, kit?: Kit): Picture {
  const { steps, pace = 0.5 } = movement
  const loop = steps.length * pace
  const count = steps.length === 1 ? 1 : FRAMES * steps.length
  // Side by side, one of them in view: where many pictures move, one animation each costs a third less than one a frame.
  const frames = Array.from(
    { length: count },
    (_, index) => `<g transform="translate(${index * APART})">${figureAt(movement, (index / count) * loop, kit)}</g>`,
  ).join('')
  const film =
    count > 1
      ? `<style>.f{animation:roll ${loop}s steps(${count}) infinite}` +
        `@keyframes roll{to{transform:translate(${-count * APART}px)}}</style><g class="f">${frames}</g>`
      : frames
  return drawing(136, 136, film, { view: `${round(middleOf(movement) - 68)} -128 136 136` })
}
