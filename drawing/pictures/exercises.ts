/*
 * Builds a table from image path to picture: a demonstration for each movement in `EXERCISES`, an
 * outline for each entry of `OUTLINES`, and three scenes written out by hand. The scenes come
 * last, so they would win over a generated entry with the same path.
 */
import { EXERCISES } from '../exercises'
import { demonstration } from '../movement'
import { outline, OUTLINES } from '../outline'
import { PEOPLE } from '../people'
import { scene } from '../scene'
import type { Picture } from '../svg'

/**
 * Spread first into both result scenes, so that they keep the same size, seed and `calm` colour.
 */
const result = { width: 343, height: 132, seed: 11, calm: '#165fe8' } as const

/** The exercises before the camera: their movements, their first postures, and the picture above a result. */
export const exercises: Record<string, Picture> = {
  ...Object.fromEntries(
    Object.entries(EXERCISES).map(([name, movement]) => [`/static/AI/move/${name}.svg`, demonstration(movement)]),
  ),
  ...Object.fromEntries(Object.entries(OUTLINES).map(([file, name]) => [`/static/AI/${file}`, outline(name)])),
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
}
