import type { Landmark, PoseFrame } from '@/platform/pose'

export interface Side {
  shoulder: Landmark
  elbow: Landmark
  wrist: Landmark
  hip: Landmark
  knee: Landmark
  ankle: Landmark
}

/** The parts of a body, with their places in the picture: y grows downwards. */
export interface Body {
  nose: Landmark
  left: Side
  right: Side
  /** Whether the picture shows the body from head to hands and feet. */
  whole: boolean
  frame: PoseFrame
}

export const bodyOf = (frame: PoseFrame): Body => ({
  nose: frame[0],
  left: sideOf(frame, 0),
  right: sideOf(frame, 1),
  whole: wholeBody(frame),
  frame,
})

const sideOf = (frame: PoseFrame, side: 0 | 1): Side => ({
  shoulder: frame[11 + side],
  elbow: frame[13 + side],
  wrist: frame[15 + side],
  hip: frame[23 + side],
  knee: frame[25 + side],
  ankle: frame[27 + side],
})

/** Whether nose, wrists and ankles are recognised with certainty. */
export function wholeBody(frame: PoseFrame) {
  const thousandths = [0, 15, 16, 27, 28].map(point => Math.trunc(frame[point].lihood * 1000))
  return thousandths.reduce((sum, part) => sum + part) > 4950
}

/**
 * The angle at the point `at` between two others, from 0 to 180 degrees. Rounded, so that 90 is exactly 90. NaN if `at`
 * coincides with one of the others: all comparisons with a limit are then false.
 */
export function includedAngle(at: Landmark, one: Landmark, other: Landmark) {
  const [x1, y1, x2, y2] = [one.x - at.x, one.y - at.y, other.x - at.x, other.y - at.y]
  if ((!x1 && !y1) || (!x2 && !y2)) return NaN
  return degrees(Math.abs(Math.atan2(x1 * y2 - y1 * x2, x1 * x2 + y1 * y2)))
}

/** Direction of the trunk in degrees, from the right hip to the right shoulder: 0 is right, 90 is down. */
export function getAngle({ right: { hip, shoulder } }: Body) {
  return (degrees(Math.atan2(shoulder.y - hip.y, shoulder.x - hip.x)) + 360) % 360
}

const degrees = (radians: number) => Math.round((radians * 180 * 1e6) / Math.PI) / 1e6

/** Angle at the hip between shoulder and foot: about 180 while the body is straight. */
export const bodyAngle = ({ hip, shoulder, ankle }: Side) => includedAngle(hip, shoulder, ankle)
/** Angle at the hip between shoulder and knee. */
export const hipAngle = ({ hip, shoulder, knee }: Side) => includedAngle(hip, shoulder, knee)
export const kneeAngle = ({ knee, hip, ankle }: Side) => includedAngle(knee, hip, ankle)
/** Angle at the shoulder between hip and hand. */
export const armAngle = ({ shoulder, hip, wrist }: Side) => includedAngle(shoulder, hip, wrist)
/** Angle at the shoulder between hip and elbow. */
export const shoulderAngle = ({ shoulder, elbow, hip }: Side) => includedAngle(shoulder, elbow, hip)
export const elbowAngle = ({ elbow, shoulder, wrist }: Side) => includedAngle(elbow, shoulder, wrist)
/** Angle at a shoulder between its elbow and the other shoulder: about 180 with the arm straight out to its side. */
export const armSpreadAngle = (side: Side, other: Side) => includedAngle(side.shoulder, side.elbow, other.shoulder)

/** Height of the trunk in the picture: it grows as the user comes nearer. */
export const trunkHeight = (body: Body) => mean(body, ({ hip, shoulder }) => hip.y - shoulder.y)
/** Length of the legs in the picture, relative to the trunk. Smaller with bent knees, from any side and distance. */
export const legToTrunkRatio = (body: Body) => mean(body, ({ ankle, hip }) => ankle.y - hip.y) / trunkHeight(body)

export const both = ({ left, right }: Body, test: (side: Side) => boolean) => test(left) && test(right)
export const either = ({ left, right }: Body, test: (side: Side) => boolean) => test(left) || test(right)
export const mean = ({ left, right }: Body, measure: (side: Side) => number) => (measure(left) + measure(right)) / 2

/**
 * Whether the body is straight from the shoulders over the hips to the knees or feet. Seen from the front, broad
 * shoulders or feet apart bend the line of each side a little: then the line through the middle must be straight.
 */
export function isStraight(body: Body, to: 'knee' | 'ankle') {
  const angle = ({ hip, shoulder, [to]: end }: Side) => includedAngle(hip, shoulder, end)
  if (both(body, side => angle(side) >= 170)) return true
  const { left, right } = body
  const middle = (part: 'hip' | 'shoulder' | 'knee' | 'ankle') => ({
    x: (left[part].x + right[part].x) / 2,
    y: (left[part].y + right[part].y) / 2,
    lihood: 1,
  })
  return both(body, side => angle(side) >= 160) && includedAngle(middle('hip'), middle('shoulder'), middle(to)) >= 170
}

/** Whether the user is too near to be seen as a whole, with outstretched hands, or too far to recognise movements. */
export function distanceProblem(frame: PoseFrame): 'close' | 'far' | undefined {
  const ends = [0, 15, 16, 27, 28].map(point => !!frame[point].lihood)
  if (!ends.includes(true)) return undefined
  if (ends.includes(false)) return 'close'
  const span = (values: number[]) => Math.max(...values) - Math.min(...values)
  return span(frame.map(({ x }) => x)) < 320 && span(frame.map(({ y }) => y)) < 320 ? 'far' : undefined
}

/** Whether the picture shows face and feet, but not both hands. */
export const onlyHandsAreOut = ({ nose, left, right, whole }: Body) =>
  !whole && [nose, left.ankle, right.ankle].every(({ lihood }) => lihood > 0)
