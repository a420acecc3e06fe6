import { describe, expect, it } from 'vitest'
import type { Point } from '@/ui/maps/geometry'
import { arrows, visiblePart } from './track'

const view = { south: 0, west: 0, north: 10, east: 10, dot: 0.1 }
const line = (...places: [number, number][]): Point[] =>
  places.map(([latitude, longitude]) => ({ latitude, longitude }))

describe('the visible part of a track', () => {
  it.each<[string, Point[], [number, number][][]]>([
    ['no lines if there are no points', [], []],
    [
      'no points that are closer together than a dot, except the last one',
      line([1, 1], [1.05, 1], [2, 2], [2.01, 2]),
      [
        [
          [1, 1],
          [2, 2],
          [2.01, 2],
        ],
      ],
    ],
    [
      'two lines if the track leaves the view and comes back',
      line([9, 5], [12, 5], [15, 5], [15, 8], [9, 8]),
      [
        [
          [9, 5],
          [12, 5],
        ],
        [
          [15, 8],
          [9, 8],
        ],
      ],
    ],
    [
      'a line that crosses the view between two points outside',
      line([-5, 5], [15, 5]),
      [
        [
          [-5, 5],
          [15, 5],
        ],
      ],
    ],
  ])('contains %s', (_, points, expected) => {
    expect(visiblePart(points, view)).toEqual(expected)
  })

  it('is reduced to fewer than 2000 points if the whole track has 20,000', () => {
    const track = Array.from({ length: 20_000 }, (_, at) => ({
      latitude: 5 + 4 * Math.sin(at / 900),
      longitude: at / 2000,
    }))
    expect(visiblePart(track, view).flat().length).toBeLessThan(2000)
  })

  it('has arrows in the direction of the track at regular distances', () => {
    const hooks = arrows(
      [
        [
          [0, 0],
          [0, 9],
        ],
      ],
      0.1,
      30,
    )
    expect(hooks.map(([, tip]) => Math.round(tip[1] * 10) / 10)).toEqual([1.5, 4.5, 7.5])
    for (const [left, tip, right] of hooks) expect([left[1] < tip[1], right[1] < tip[1]]).toEqual([true, true])
  })
})
