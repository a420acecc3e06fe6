import { athlete, skeleton, type Kit, type Pose } from './athlete'
import { athleteFromFront, frontSkeleton, type FrontPose } from './front'
import { drawing, round, type Picture, type Point } from './svg'

/** One pose of a movement. `lift` is the height above the ground. */
export type Step = (Pose | FrontPose) & { lift?: number }

export interface Movement {
  /** The poses in order. The movement repeats them in a loop; a single pose is held. */
  steps: readonly [Step, ...Step[]]
  /** The pose before the movement begins, if it differs from the first one of `steps`. */
  start?: Step
  /** Seconds from one pose to the next. */
  pace?: number
  /** The person lies on the floor, so the hips stay in place instead of the feet. */
  lies?: true
  /** The person looks to the left. */
  mirrored?: true
  /** The phone that films the person lies on its side, with its right edge up. */
  onSide?: true
  /** The person lies on the right side and faces the camera. The phone that films them lies on its right side, too. */
  propped?: true
}

/** Turns a movement into one that stays in its first posture. */
export const firstPostureOf = (movement: Movement): Movement => ({
  ...movement,
  steps: [movement.start ?? movement.steps[0]],
})

/** A pose between two others of the same kind, from the first (`share` 0) to the second (1). */
export function blend<Part>(from: Part, to: Part, share: number): Part {
  if (typeof from === 'number' && typeof to === 'number') return (from + (to - from) * share) as Part
  const parts = Object.entries(from as object).map(
    ([name, part]) => [name, blend(part, to[name as keyof Part], share)] as const,
  )
  return (Array.isArray(from) ? parts.map(([, part]) => part) : Object.fromEntries(parts)) as Part
}

/** The pose of a movement at a given time: `seconds` after its beginning. */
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

/** The joints of a pose. The first side is the one on the left of the picture or, seen from the side, the far one. */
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

/** Where the hip is if the lowest point of the body touches the ground at y 0 and the feet stay in their place. */
export function hipOf(step: Step, { lies, mirrored }: Movement): Point {
  const { sides } = joints(step)
  const lowest = Math.max(
    ...sides.flatMap(side => [side.hand, side.hip, side.knee, side.ankle, side.toe].map(([, y]) => y)),
  )
  const feet = lies ? 0 : (sides[0].ankle[0] + sides[1].ankle[0]) / 2
  return [mirrored ? feet : -feet, -lowest - 3 - (step.lift ?? 0)]
}

/** Draws a person at one moment of a movement, `seconds` after its beginning. The ground is at y 0. */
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

/** The x of the centre of the space that a movement takes up. */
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

const FRAMES_PER_STEP = 8
/** Wide enough that no frame reaches into the next one. */
const FRAME_DISTANCE_PX = 300

/** An animated picture of a movement. Every frame is drawn once, and they are shown in turn. */
export function demonstration(movement: Movement, kit?: Kit): Picture {
  const { steps, pace = 0.5 } = movement
  const loop = steps.length * pace
  const count = steps.length === 1 ? 1 : FRAMES_PER_STEP * steps.length
  // All frames lie on a strip, which one animation moves past the visible part. With many pictures on a page, that is a
  // third less work for the phone than an animation for each frame.
  const frames = Array.from(
    { length: count },
    (_, index) =>
      `<g transform="translate(${index * FRAME_DISTANCE_PX})">${figureAt(movement, (index / count) * loop, kit)}</g>`,
  ).join('')
  const animation =
    count > 1
      ? `<style>.f{animation:roll ${loop}s steps(${count}) infinite}` +
        `@keyframes roll{to{transform:translate(${-count * FRAME_DISTANCE_PX}px)}}</style><g class="f">${frames}</g>`
      : frames
  return drawing(136, 136, animation, { view: `${round(middleOf(movement) - 68)} -128 136 136` })
}
