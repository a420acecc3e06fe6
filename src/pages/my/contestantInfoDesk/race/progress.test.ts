import { describe, expect, test } from 'vitest'
import type { Place } from './course'
import { measure, type Measure } from './measure'
import {
  advance,
  atStart,
  coveredBy,
  hasFinished,
  isAstray,
  mayHaveFinished,
  resume,
  settle,
  type Progress,
  type Sighting,
} from './progress'

/** Returns the place `east` and `north` metres from a fixed point in the city. */
const at = (east: number, north = 0): Place => ({ lat: 31.2 + north / 111_319.5, lng: 122.9 + east / 95_220 })

type Corner = [east: number, north: number]

/** As servers send a course: a place every 26 to 59 m, and one at each corner. */
function courseOf(corners: Corner[]) {
  const places = [at(...corners[0]!)]
  for (const [index, [east, north]] of corners.slice(1).entries()) {
    const [fromEast, fromNorth] = corners[index]!
    const length = Math.hypot(east - fromEast, north - fromNorth)
    for (let along = 26; along < length - 26; along += 26 + ((along * 7) % 34))
      places.push(
        at(fromEast + ((east - fromEast) * along) / length, fromNorth + ((north - fromNorth) * along) / length),
      )
    places.push(at(east, north))
  }
  return places
}
const laps = (side: number, count: number): Corner[] => [
  [0, 0],
  ...Array.from({ length: count }, (): Corner[] => [
    [side, 0],
    [side, side],
    [0, side],
    [0, 0],
  ]).flat(),
]

/** Each course is 10 km long. */
const courses = {
  straight: courseOf([
    [0, 0],
    [10_000, 0],
  ]),
  loop: courseOf(laps(2500, 1)),
  'out and back': courseOf([
    [0, 0],
    [5000, 0],
    [0, 0],
  ]),
  'along both banks': courseOf([
    [0, 0],
    [4970, 0],
    [4970, 60],
    [0, 60],
  ]),
  'four laps': courseOf(laps(625, 4)),
  'ten laps': courseOf(laps(250, 10)),
}

interface Day {
  /** Metres a second. */
  pace?: number
  /** Maximum error of the positions in metres. The error changes slowly. */
  noise?: number
  /** After `at` metres, the runner goes back by this many metres. */
  back?: [at: number, metres: number]
  /** After `at` metres, the runner rests for this many seconds. */
  rest?: [at: number, seconds: number]
  /** Between these metres, the phone finds no position. */
  gap?: [from: number, to: number]
  /** After `at` metres, one position is wrong by this many metres. */
  slip?: [at: number, east: number, north: number]
  /** Seconds until the course is loaded. */
  late?: number
}

/**
 * Simulates a runner with a position every ten seconds, who answers truthfully if asked whether they have finished.
 * Returns by how many metres the distance was wrong at worst, and whether the runner was asked.
 */
function run(places: Place[], { pace = 3, noise = 8, back, rest, gap, slip, late = 0 }: Day) {
  const course = measure(places)!
  const { length } = course
  let progress = atStart(0)
  let [metre, farthest, goneBack, rested, hasSlipped, worst, isAsked] = [0, 0, 0, 0, false, 0, false]
  const waiting: Sighting[] = []
  for (let second = 0; !hasFinished(progress, course) && second < 50_000; second += 10) {
    const isBack = back && farthest >= back[0] && goneBack < back[1]
    const isResting = rest && metre >= rest[0] && rested < rest[1]
    if (isBack) goneBack += pace * 10
    if (isResting) rested += 10
    metre = Math.min(metre + (isBack ? -1 : isResting ? 0 : 1) * pace * 10, length)
    farthest = Math.max(farthest, metre)
    if (gap && metre > gap[0] && metre < gap[1]) continue
    // During a long rest, the phone is put away and finds no position.
    if (isResting && rest[1] > 3600) continue

    const { lat, lng } = course.places[Math.round(metre / course.step)]!
    const slips = slip && !hasSlipped && metre >= slip[0]
    hasSlipped ||= !!slips
    const [east, north] = slips ? slip!.slice(1) : [noise * Math.sin(second / 37), noise * Math.cos(second / 53)]
    waiting.push({ lat: lat + north! / 111_319.5, lng: lng + east! / 95_220, at: second * 1000, heardAt: second })
    if (second < late) continue
    for (const sighting of waiting.splice(0)) progress = advance(progress, sighting, course)
    if (!hasFinished(progress, course) && mayHaveFinished(progress, course, second * 1000)) {
      isAsked = true
      progress = settle(progress, metre === length, course)
    }
    worst = Math.max(worst, Math.abs(coveredBy(progress, course) - farthest))
  }
  expect(hasFinished(progress, course)).toBe(true)
  return { worst, isAsked }
}

test.each<[string, Day]>([
  ['as usual', {}],
  ['on foot', { pace: 1.6 }],
  ['fast', { pace: 4.5 }],
  ['with a drifting receiver', { noise: 15 }],
  ['with a lost glove', { back: [2000, 140] }],
  ['back to the start', { back: [300, 300] }],
  ['far back', { back: [4200, 700] }],
  ['back just before the turn', { back: [4900, 200] }],
  ['resting', { rest: [3000, 900] }],
  ['resting before the turn', { rest: [4940, 900] }],
  ['with a place that is behind', { slip: [3000, -140, 0] }],
  ['with a place far behind', { slip: [3000, -400, 0] }],
  ['with a place beside the course', { slip: [3000, 0, 60] }],
  ['with a course that comes late', { late: 2200 }],
])('%s, who is followed finishes by themselves, and the distance is right on every course', (_, day) => {
  const runs = Object.entries(courses).map(([name, places]) => ({ name, ...run(places, day) }))
  expect(runs.filter(({ worst, isAsked }) => worst > 120 || isAsked)).toEqual([])
})

test.each<[string, Day]>([
  ['through a tunnel', { gap: [3000, 4000] }],
  ['unseen at the turn', { gap: [4800, 5400], pace: 2 }],
  ['with the phone in the pocket', { gap: [1000, 8000], pace: 2.2 }],
  ['with a pocket up to the finish', { gap: [2000, 9990] }],
  ['resting for a night', { rest: [3000, 40_000] }],
  ['as fast as a bus', { pace: 5.5 }],
])('%s, nobody finishes without their word', (_, day) => {
  const runs = Object.entries(courses).map(([name, places]) => ({ name, ...run(places, day) }))
  // With several laps, the distance may be wrong: after a gap, the phone can't tell one lap from the next.
  expect(runs.filter(({ name, worst, isAsked }) => !isAsked || (worst > 120 && !name.endsWith('laps')))).toEqual([])
})

test.each<[string, Place, covered: number, isAstray?: boolean]>([
  ['on the course', at(400), 400],
  ['near enough', at(400, 39), 400],
  ['beside it', at(400, 100), 0],
  ['not yet astray', at(400, 199), 0],
  ['astray', at(400, 201), 0, true],
  ['faster than anybody runs', at(3000), 0],
])('a first place after two minutes, %s', (_, here, covered, astray = false) => {
  const course = measure(courses.straight)!
  const seen = advance(atStart(0), { ...here, at: 120_000, heardAt: 1 }, course)
  expect(Math.round(coveredBy(seen, course))).toBe(covered)
  expect(isAstray(seen, here, course)).toBe(astray)
})

/** Adds a position at `place` every ten seconds, beginning `from` seconds after the start. */
function stay(before: Progress, place: Place, from: number, course: Measure, seconds = 120) {
  const times = Array.from({ length: seconds / 10 + 1 }, (_, index) => (from + 10 * index) * 1000)
  return times.reduce((progress, at) => advance(progress, { ...place, at, heardAt: at }, course), before)
}

describe.each(Object.entries(courses))('%s', (_, places) => {
  const course = measure(places)!
  const [start, finish] = [places[0]!, places.at(-1)!]

  test('who waits for a later start has not finished, and finishes by themselves after it', () => {
    const waiting = stay(atStart(0), { ...start, lat: start.lat + 0.001 }, 3600, course)
    expect(hasFinished(waiting, course)).toBe(false)
    let progress = settle(waiting, false, course)
    expect(coveredBy(progress, course)).toBeLessThan(150)
    for (let metre = 0; metre < course.length + 300; metre += 30) {
      const place = course.places[Math.round(metre / course.step)] ?? finish
      const at = (4200 + metre / 3) * 1000
      progress = advance(progress, { ...place, at, heardAt: at }, course)
    }
    expect(hasFinished(progress, course)).toBe(true)
  })

  test('who gives up and walks back has not finished', () => {
    let progress = atStart(0)
    for (let second = 10; second < 4000; second += 10) {
      const metre = second < 1000 ? 3 * second : Math.max(3000 - (second - 1000) * 1.3, 0)
      const at = second * 1000
      progress = advance(progress, { ...course.places[Math.round(metre / course.step)]!, at, heardAt: at }, course)
      expect(hasFinished(progress, course)).toBe(false)
    }
  })

  test('who ran in the dark says so, wherever they open the race again', () => {
    const begun = stay(atStart(0), start, 10, course)
    for (const place of [start, finish, { lat: finish.lat - 0.02, lng: finish.lng }]) {
      const back = stay(begun, place, 10_000, course)
      expect([hasFinished(back, course), mayHaveFinished(back, course, 10_120_000)]).toEqual([false, true])
      expect(hasFinished(settle(back, true, course), course)).toBe(true)
    }
  })

  test('who says late that they have finished did so when they came to the finish', () => {
    const there = stay(stay(atStart(0), start, 10, course), finish, 10_000, course)
    expect(stay(settle(there, true, course), finish, 20_000, course).arrivedAt).toBe(10_000_000)
    const elsewhere = stay(atStart(0), { lat: finish.lat - 0.02, lng: finish.lng }, 10_000, course)
    expect(settle(elsewhere, true, course).arrivedAt).toBeUndefined()
  })

  test('who says so before the phone finds them has finished all the same', () => {
    const said = settle({ ...atStart(0), arrivedAt: 10_000_000 }, true, course)
    expect(hasFinished(stay(resume(said, 0, 10_005_000), finish, 10_005, course), course)).toBe(true)
  })

  test('who waited for a later start and ran in the dark has not finished before it', () => {
    const waiting = stay(atStart(0), start, 2700, course, 900)
    expect(stay(waiting, finish, 10_000, course).arrivedAt).toBe(10_000_000)
  })

  test('what an earlier version has kept begins anew, and ends nothing', () => {
    const { pace, watched } = atStart(0)
    const guesses = [{ metre: course.length, runs: 0, rests: 1 }]
    const kept = { pace, watched, at: 5_000_000, seen: { ...finish, heardAt: 1 }, guesses, doubtedFrom: 4_000_000 }
    const progress = stay(resume(kept as unknown as Progress, 0, 5_100_000), finish, 5100, course)
    expect([hasFinished(progress, course), mayHaveFinished(progress, course, 5_220_000)]).toEqual([false, true])
  })
})

test('who comes to a far start is asked only when they stay there', () => {
  const course = measure(courses.straight)!
  const come = advance(atStart(0), { ...at(0), at: 3_600_000, heardAt: 1 }, course)
  expect([3_600_000, 3_720_000].map(now => mayHaveFinished(come, course, now))).toEqual([false, true])
})

test('a place that is told again has not been run to meanwhile', () => {
  const course = measure(courses['out and back'])!
  const there = { ...at(4800), heardAt: 1 }
  const seen = advance(atStart(0), { ...there, at: 1_600_000 }, course)
  expect(advance(seen, { ...there, at: 1_800_000 }, course)).toBe(seen)
})
