import { describe, expect, test } from 'vitest'
import {
  coveredOf,
  getDistance,
  leftAfter,
  onLine,
  passedPoints,
  spotToTell,
  type Place,
  type RaceSpot,
  type Way,
} from './course'

/** Metres east and north of a place in the city. */
const at = (east: number, north = 0): Place => ({ lat: 31.2 + north / 111_319.5, lng: 122.9 + east / 95_220 })
const line = (length: number, step = 100) => Array.from({ length }, (_, index) => at(index * step))

/** 10 km in 100 points around a square, back to where it began. */
const loop = Array.from({ length: 100 }, (_, index) => {
  const [side, along] = [Math.floor(index / 25), (index % 25) * 100]
  return [at(along), at(2500, along), at(2500 - along, 2500), at(0, 2500 - along)][side]!
})
const wayOf = (left: readonly Place[], minutes = 60, course = line(100)): Way => ({
  course,
  left,
  matchDist: 10,
  minutes,
})

test('a degree, the equator and no place at all', () => {
  expect(getDistance(0, 0, 0, 1)).toBe(111.3195)
  expect(getDistance(0, 0, 0, 1, 6371)).toBe(111.1949)
  expect(getDistance('', '', 0, 0)).toBe(0)
})

describe('how many points a position leaves behind', () => {
  const course = line(100)
  test.each<[string, Place, Way, number | 'astray']>([
    ['near enough', at(400, 39), wayOf(course, 60), 5],
    ['beside it', at(400, 41), wayOf(course, 60), 0],
    ['not yet astray', at(400, 199), wayOf(course, 60), 0],
    ['astray', at(400, 201), wayOf(course, 60), 'astray'],
    ['at the end', at(9900), wayOf([], 60), 0],
    ['behind the start of a loop', at(0, 100), wayOf(loop, 3, loop), 0],
    ['there at its end', at(0, 100), wayOf(loop, 60, loop), 100],
    ['faster than anybody runs', at(3000), wayOf(course, 2), 0],
  ])('%s', (_, here, way, passed) => {
    expect(passedPoints(here, way)).toBe(passed)
  })

  test('the far end among those that remain', () => {
    const left = course.slice(60)
    expect(passedPoints(at(9000), wayOf(left, 3), left.length)).toBe(31)
    expect(passedPoints(at(9700), wayOf(left, 5), left.length)).toBe(0)
  })
})

/** Runs a course with a trembling receiver, one position every ten seconds, at 3 m/s. */
function run(course: Place[], wait = 0) {
  let left: readonly Place[] = course
  const covered: number[] = []
  for (let seconds = 0; seconds <= 3600; seconds += 10) {
    const metres = Math.min(Math.max(0, seconds - wait) * 3, course.length * 10)
    const { lat, lng } = course[Math.min(Math.round(metres / 10), course.length - 1)]!
    const here = { lat: lat + Math.sin(seconds) / 9000, lng: lng + Math.cos(seconds * 1.7) / 9000 }
    const way = { course, left, matchDist: course.length / 100, minutes: seconds / 60 }
    const passed = passedPoints(here, way)
    if (typeof passed === 'number') left = left.slice(passed)
    covered.push(Number(coveredOf({ ...way, left })) - metres / 1000)
  }
  return covered
}

/** Every ten metres around a block of so many metres a side. */
const lap = (side: number) =>
  [0, 1, 2, 3].flatMap(turn =>
    Array.from({ length: side / 10 }, (_, index) => {
      const along = index * 10
      return [at(along), at(side, along), at(side - along, side), at(0, side - along)][turn]!
    }),
  )
const out = line(500, 10)

test.each([
  ['two laps', [...lap(1250), ...lap(1250)]],
  ['ten laps', Array.from({ length: 10 }, () => lap(250)).flat()],
  ['out and back', [...out, ...out.toReversed()]],
])('on %s nobody leaps to where the course passes again', (_, course) => {
  for (const wait of [0, 120]) {
    const errors = run(course, wait)
    expect(Math.max(...errors)).toBeLessThan(0.09)
    expect(Math.min(...errors)).toBeGreaterThan(-0.09)
  }
})

test('what was covered stays covered when the course is fetched again', () => {
  const course = line(100)
  const left = course.slice(75)
  expect(coveredOf(wayOf(left))).toBe('7.50')
  expect(leftAfter(7.5, course, 10)).toEqual(left)
  expect([leftAfter(0, course, 10), leftAfter(0, course, 0)]).toEqual([course, course])
})

test('a spot is told of near it, start and finish in their own half', () => {
  const spot = (name: string, east: number, content = name): RaceSpot => ({
    id: name,
    name,
    address: [at(east).lat, at(east).lng],
    content,
    image: '',
  })
  const spots = [spot('起点', 0), spot('望潮桥', 3000), spot('没有话', 6000, ''), spot('终点', 9000)]
  const told = (east: number, covered: number, list = spots, minutes = 60) =>
    spotToTell(at(east), list, covered, wayOf([], minutes))
  expect([told(90, 0), told(0, 6), told(3000, 3), told(3110, 3), told(6000, 6)]).toEqual([0, -1, 1, -1, -1])
  expect([told(9000, 4), told(9000, 9.9), told(0, 0, [])]).toEqual([-1, 3, -1])
})

test('a runner stands on the drawn line, or where the receiver says', () => {
  const route = { all_spot: line(11), min_spot: [at(0), at(500), at(1000)] }
  const place = onLine(at(310, 20), route)
  expect(place.lat).toBeCloseTo(31.2, 6)
  expect(place.lng).toBeCloseTo(at(300).lng, 6)
  expect(onLine(at(300, 60), route)).toEqual(at(300, 60))
  expect(onLine(at(300, 20), { ...route, min_spot: [at(0)] })).toEqual(at(300))
  // Two coarse points equally near are one and the same.
  expect(onLine(at(0), { all_spot: [at(0)], min_spot: [at(100), at(-100)] }).lng).toBeCloseTo(at(100).lng, 9)
})
