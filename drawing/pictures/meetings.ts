/*
 * Maps the image paths of the gym rooms and the sports meetings to scenes with one person each.
 * Every entry spreads a shared or written-out size together with its place and seed, then adds the
 * person.
 */
import { PEOPLE } from '../people'
import { scene } from '../scene'
import type { Picture } from '../svg'

/**
 * Shared by the room and the join picture. The poster has the same width but its own height.
 */
const wide = { width: 375, height: 187 }
/**
 * Shared by the three meeting pictures, so that they stay equal in size.
 */
const flat = { width: 375, height: 128 }
/**
 * These are spread before `pose`, so the pose written in an entry wins over one that a person
 * might bring along.
 */
const { ke, man, zhe, ye, yue } = PEOPLE

/** Pictures for training together: the gym rooms of friends, and the city's sports meeting. */
export const meetings: Record<string, Picture> = {
  '/static/gym/room.svg': scene({
    ...{ ...wide, place: 'room', seed: 1 },
    people: [{ ...ke, pose: 'lift', x: 0.7, size: 0.72, ground: 0.93 }],
  }),
  '/static/gym/join.svg': scene({
    ...{ ...wide, place: 'hall', tone: 'dusk', seed: 3 },
    people: [{ ...man, pose: 'skip', x: 0.7, size: 0.72, ground: 0.93 }],
  }),
  '/static/gym/poster.svg': scene({
    ...{ width: 375, height: 667, place: 'room', seed: 1 },
    people: [{ ...ke, pose: 'lift', x: 0.5, size: 0.21, ground: 0.95 }],
  }),
  '/static/sport/meet-rope.svg': scene({
    ...{ ...flat, place: 'track', tone: 'dawn', seed: 5 },
    people: [{ ...zhe, pose: 'skip', x: 0.6, size: 0.72, ground: 0.93 }],
  }),
  '/static/sport/meet-jump.svg': scene({
    ...{ ...flat, place: 'court', seed: 2 },
    people: [{ ...ye, pose: 'jump', x: 0.6, size: 0.72, ground: 0.93 }],
  }),
  '/static/sport/meet-squat.svg': scene({
    ...{ ...flat, place: 'room', tone: 'spring', seed: 6 },
    people: [{ ...yue, pose: 'squat', x: 0.6, size: 0.72, ground: 0.93 }],
  }),
}
