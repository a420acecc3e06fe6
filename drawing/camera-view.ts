import { hipOf, joints, type Movement, type Step } from './movement'
import type { Point } from './svg'

/** Px in the camera's picture for one unit of the figure, which is 112 units high. */
const PX_PER_UNIT = 8

/**
 * The 33 points that the pose detection would find in a figure, in the camera's picture of an upright phone. The figure
 * is drawn as in a mirror, so left and right are swapped.
 */
export function seenBy(step: Step, movement: Movement) {
  const { head, sides } = joints(step)
  const hip = hipOf(step, movement)
  const { mirrored, onSide, propped } = movement
  const seen = ([x, y]: Point) => {
    const [right, down] = [((mirrored ? -x : x) + hip[0]) * PX_PER_UNIT, (y + hip[1]) * PX_PER_UNIT]
    if (onSide) return { x: 360 + down, y: 640 + right, lihood: 1 }
    if (propped) return { x: 360 + right, y: 200 - down, lihood: 1 }
    return { x: 360 - right, y: 1100 + down, lihood: 1 }
  }
  // Seen from the side, the left limbs are the far ones only if the person looks to the left.
  const [left, right] = 'lean' in step && !mirrored ? [sides[1], sides[0]] : sides
  const near = (point: Point, x: number, y: number): Point => [point[0] + x, point[1] + y]
  const face = [
    near(head, 0, 1),
    ...[-1, -2, -3, 1, 2, 3].map(x => near(head, x, -1)),
    near(head, -5, 0),
    near(head, 5, 0),
  ]
  const mouth = [near(head, -1, 3), near(head, 1, 3)]
  const pairs = (
    ['shoulder', 'elbow', 'hand', 'hand', 'hand', 'hand', 'hip', 'knee', 'ankle', 'ankle', 'toe'] as const
  ).flatMap(part => [left[part], right[part]])
  return [...face, ...mouth, ...pairs].map(seen)
}
