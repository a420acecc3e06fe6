import { describe, expect, test } from 'vitest'
import type { LatLng } from './course'
import { measureCourse, type MeasuredCourse } from './measure'
import {
  updateProgress,
  progressAtStart,
  coveredBy,
  hasFinished,
  isAstray,
  mayHaveFinished,
  resumeProgress,
  applyFinishAnswer,
  type Progress,
  type Sighting,
} from './progress'

/** Returns the place `east` and `north` metres from a fixed point in the city. */
const at = (east: number, north = 0): LatLng => ({ lat: 31.2 + north / 111_319.5, lng: 122.9 + east / 95_220 })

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
function run(places: LatLng[], { pace = 3, noise = 8, back, rest, gap, slip, late = 0 }: Day) {
  const course = measureCourse(places)!
  const { length } = course
  let progress = progressAtStart(0)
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
    for (const sighting of waiting.splice(0)) progress = updateProgress(progress, sighting, course)
    if (!hasFinished(progress, course) && mayHaveFinished(progress, course, second * 1000)) {
      isAsked = true
      progress = applyFinishAnswer(progress, metre === length, course)
    }
    worst = Math.max(worst, Math.abs(coveredBy(progress, course) - farthest))
  }
  expect(hasFinished(progress, course)).toBe(true)
  return { worst, isAsked }
}

test.each<[string, Day]>([
  ['at the usual pace', {}],
  ['who walks', { pace: 1.6 }],
  ['who is fast', { pace: 4.5 }],
  ['whose positions drift', { noise: 15 }],
  ['who goes back 140 m', { back: [2000, 140] }],
  ['who goes back to the start after 300 m', { back: [300, 300] }],
  ['who goes back 700 m', { back: [4200, 700] }],
  ['who goes back just before the turn', { back: [4900, 200] }],
  ['who rests', { rest: [3000, 900] }],
  ['who rests just before the turn', { rest: [4940, 900] }],
  ['with one position that is wrong by 140 m', { slip: [3000, -140, 0] }],
  ['with one position that is wrong by 400 m', { slip: [3000, -400, 0] }],
  ['with one position that is wrong by 60 m', { slip: [3000, 0, 60] }],
  ['whose course is loaded late', { late: 2200 }],
])('measures the distance and detects the finish without having to ask a runner %s', (_, day) => {
  const runs = Object.entries(courses).map(([name, places]) => ({ name, ...run(places, day) }))
  expect(runs.filter(({ worst, isAsked }) => worst > 120 || isAsked)).toEqual([])
})

test.each<[string, Day]>([
  ['signal lost in a tunnel', { gap: [3000, 4000] }],
  ['signal lost at the turn', { gap: [4800, 5400], pace: 2 }],
  ['no signal for most of the race', { gap: [1000, 8000], pace: 2.2 }],
  ['no signal until the finish', { gap: [2000, 9990] }],
  ['a night of rest', { rest: [3000, 40_000] }],
  ['as fast as a bus', { pace: 5.5 }],
])('asks a runner with unclear positions whether they have finished: %s', (_, day) => {
  const runs = Object.entries(courses).map(([name, places]) => ({ name, ...run(places, day) }))
  // With several laps, the distance may be wrong: after a gap, the phone can't tell one lap from the next.
  expect(runs.filter(({ name, worst, isAsked }) => !isAsked || (worst > 120 && !name.endsWith('laps')))).toEqual([])
})

test.each<[string, LatLng, covered: number, isAstray?: boolean]>([
  ['on the course', at(400), 400],
  ['39 m beside the course', at(400, 39), 400],
  ['100 m beside the course', at(400, 100), 0],
  ['199 m beside the course', at(400, 199), 0],
  ['201 m beside the course, so the runner has left it', at(400, 201), 0, true],
  ['3 km away after two minutes', at(3000), 0],
])(
  "accepts a runner's first position only if they can have run there along the course: %s",
  (_, here, covered, astray = false) => {
    const course = measureCourse(courses.straight)!
    const seen = updateProgress(progressAtStart(0), { ...here, at: 120_000, heardAt: 1 }, course)
    expect(Math.round(coveredBy(seen, course))).toBe(covered)
    expect(isAstray(seen, here, course)).toBe(astray)
  },
)

/** Adds a position at `place` every ten seconds, beginning `from` seconds after the start. */
function stay(before: Progress, place: LatLng, from: number, course: MeasuredCourse, seconds = 120) {
  const times = Array.from({ length: seconds / 10 + 1 }, (_, index) => (from + 10 * index) * 1000)
  return times.reduce((progress, at) => updateProgress(progress, { ...place, at, heardAt: at }, course), before)
}

describe.each(Object.entries(courses))('on a race course of the kind "%s"', (_, places) => {
  const course = measureCourse(places)!
  const [start, finish] = [places[0]!, places.at(-1)!]

  test('detects the finish of a runner who starts late', () => {
    const waiting = stay(progressAtStart(0), { ...start, lat: start.lat + 0.001 }, 3600, course)
    expect(hasFinished(waiting, course)).toBe(false)
    let progress = applyFinishAnswer(waiting, false, course)
    expect(coveredBy(progress, course)).toBeLessThan(150)
    for (let metre = 0; metre < course.length + 300; metre += 30) {
      const place = course.places[Math.round(metre / course.step)] ?? finish
      const at = (4200 + metre / 3) * 1000
      progress = updateProgress(progress, { ...place, at, heardAt: at }, course)
    }
    expect(hasFinished(progress, course)).toBe(true)
  })

  test('detects no finish if a runner gives up and walks back to the start', () => {
    let progress = progressAtStart(0)
    for (let second = 10; second < 4000; second += 10) {
      const metre = second < 1000 ? 3 * second : Math.max(3000 - (second - 1000) * 1.3, 0)
      const at = second * 1000
      progress = updateProgress(
        progress,
        { ...course.places[Math.round(metre / course.step)]!, at, heardAt: at },
        course,
      )
      expect(hasFinished(progress, course)).toBe(false)
    }
  })

  test('asks a runner who reopens the app hours after the start whether they have finished', () => {
    const begun = stay(progressAtStart(0), start, 10, course)
    for (const place of [start, finish, { lat: finish.lat - 0.02, lng: finish.lng }]) {
      const back = stay(begun, place, 10_000, course)
      expect([hasFinished(back, course), mayHaveFinished(back, course, 10_120_000)]).toEqual([false, true])
      expect(hasFinished(applyFinishAnswer(back, true, course), course)).toBe(true)
    }
  })

  test('uses the time of arrival at the finish, even if the runner confirms the finish later', () => {
    const there = stay(stay(progressAtStart(0), start, 10, course), finish, 10_000, course)
    expect(stay(applyFinishAnswer(there, true, course), finish, 20_000, course).arrivedAt).toBe(10_000_000)
    expect(applyFinishAnswer(stay(there, finish, 20_000, course), true, course).arrivedAt).toBe(10_000_000)
    const elsewhere = stay(progressAtStart(0), { lat: finish.lat - 0.02, lng: finish.lng }, 10_000, course)
    expect(applyFinishAnswer(elsewhere, true, course).arrivedAt).toBeUndefined()
  })

  test('accepts a finish that the runner confirms before the phone has found their position', () => {
    const said = applyFinishAnswer({ ...progressAtStart(0), arrivedAt: 10_000_000 }, true, course)
    expect(hasFinished(stay(resumeProgress(said, 0, 10_005_000, course), finish, 10_005, course), course)).toBe(true)
  })

  test("doesn't mistake a runner's wait at the start for their arrival at the finish", () => {
    const waiting = stay(progressAtStart(0), start, 2700, course, 900)
    expect(stay(waiting, finish, 10_000, course).arrivedAt).toBe(10_000_000)
  })

  test('asks whether a runner has finished if an older app version stored their progress', () => {
    const { pace, watched } = progressAtStart(0)
    const guesses = [{ metre: course.length, runs: 0, rests: 1 }]
    const kept = { pace, watched, at: 5_000_000, seen: { ...finish, heardAt: 1 }, guesses, doubtedFrom: 4_000_000 }
    const progress = stay(resumeProgress(kept as unknown as Progress, 0, 5_100_000, course), finish, 5100, course)
    expect([hasFinished(progress, course), mayHaveFinished(progress, course, 5_220_000)]).toEqual([false, true])
  })
})

test('asks a runner who has stayed at the same place for two minutes whether they have finished', () => {
  const course = measureCourse(courses.straight)!
  const come = updateProgress(progressAtStart(0), { ...at(0), at: 3_600_000, heardAt: 1 }, course)
  expect([3_600_000, 3_720_000].map(now => mayHaveFinished(come, course, now))).toEqual([false, true])
})

test('finds a runner again after the organiser has shortened the course', () => {
  const places = courses['out and back']
  const before = stay(progressAtStart(0), at(1000), 3000, measureCourse(places)!)
  const course = measureCourse(places.filter(({ lng }) => lng < at(4000).lng))!
  const after = stay(resumeProgress(before, 0, 3_130_000, course), at(1000), 3130, course)
  expect(course.length - coveredBy(after, course)).toBeCloseTo(1000, -2)
})

test('ignores a position that was already processed', () => {
  const course = measureCourse(courses['out and back'])!
  const there = { ...at(4800), heardAt: 1 }
  const seen = updateProgress(progressAtStart(0), { ...there, at: 1_600_000 }, course)
  expect(updateProgress(seen, { ...there, at: 1_800_000 }, course)).toBe(seen)
})
