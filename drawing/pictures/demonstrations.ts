import { EXERCISES } from '../exercises'
import { demonstration } from '../movement'
import { outline } from '../outline'
import { PEOPLE } from '../people'
import { scene } from '../scene'
import type { Picture } from '../svg'

const result = { width: 343, height: 132, seed: 11, calm: '#165fe8' } as const

/** How each exercise before the camera is done, how some begin, and what stands at the head of a result. */
export const demonstrations: Record<string, Picture> = {
  ...Object.fromEntries(
    Object.entries(EXERCISES).map(([name, movement]) => [`/static/AI/move/${name}.svg`, demonstration(movement)]),
  ),
  '/static/AI/reached.svg': scene({
    ...result,
    place: 'track',
    tone: 'dawn',
    people: [{ pose: 'jump', x: 0.84, ground: 0.84, size: 0.78, ...PEOPLE.zhe }],
  }),
  '/static/AI/missed.svg': scene({
    ...result,
    place: 'hills',
    tone: 'day',
    people: [{ pose: 'stretch', x: 0.84, ground: 0.94, size: 0.78, ...PEOPLE.zhe }],
  }),
  '/static/AI/room.svg': scene({ width: 343, height: 240, place: 'room', seed: 3 }),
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
