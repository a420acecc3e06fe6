import { EXERCISES } from '../exercises'
import { demonstration } from '../movement'
import { outline } from '../outline'
import type { Picture } from '../svg'

/** How each exercise before the camera is done, and how to begin those that have no outline in common. */
export const demonstrations: Record<string, Picture> = {
  ...Object.fromEntries(
    Object.entries(EXERCISES).map(([name, movement]) => [`/static/AI/move/${name}.svg`, demonstration(movement)]),
  ),
  // On the back, legs straight
  '/static/AI/lying.png': outline(
    { lean: -88, head: -88, farArm: [86, 90], nearArm: [82, 88], farLeg: [90, 90, 176], nearLeg: [88, 89, 178] },
    { width: 425, height: 740, scale: 5.6, hip: [212, 350], turned: true, mirrored: true },
  ),
  // On one forearm, facing us
  '/static/AI/sideBrace.png': outline(
    {
      arms: [
        [6, 3],
        [80, 0],
      ],
      legs: [
        [-4, -4],
        [-4, -4],
      ],
    },
    // Turned by half: the forearm is on the ground.
    { width: 425, height: 740, scale: -5.6, hip: [212, 330] },
  ),
}
