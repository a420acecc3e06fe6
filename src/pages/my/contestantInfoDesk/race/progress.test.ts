import { expect, test } from 'vitest'
import type { Place } from './course'
import { measure } from './measure'
import {
  advance,
  atStart,
  choicesOf,
  coveredBy,
  hasFinished,
  isAstray,
  settle,
  type Progress,
  type Sighting,
} from './progress'

/** Metres east and north of a place in the city. */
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

/** Each is 10 km long. */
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
  /** Metres by which places are wrong; they drift. */
  noise?: number
  /** At so many metres, so many metres back. */
  back?: [at: number, metres: number]
  /** At so many metres, so many seconds. */
  rest?: [at: number, seconds: number]
  /** Between these, no place is heard. */
  gap?: [from: number, to: number]
  /** At so many metres, one place is wrong by so much. */
  slip?: [at: number, east: number, north: number]
  /** After so many seconds the course is there. */
  late?: number
}

/**
 * Somebody runs a course, heard of every ten seconds, and says where they are when asked. Answers by how many metres their
 * distance is ever wrong that is not doubted.
 */
function run(places: Place[], { pace = 3, noise = 8, back, rest, gap, slip, late = 0 }: Day) {
  const course = measure(places)!
  const { length } = course
  let progress = atStart(0)
  let [metre, farthest, goneBack, rested, hasSlipped, worst] = [0, 0, 0, 0, false, 0]
  const waiting: Sighting[] = []
  for (let second = 0; !hasFinished(progress, course) && second < 50_000; second += 10) {
    const isBack = back && farthest >= back[0] && goneBack < back[1]
    const isResting = rest && metre >= rest[0] && rested < rest[1]
    if (isBack) goneBack += pace * 10
    if (isResting) rested += 10
    metre = Math.min(metre + (isBack ? -1 : isResting ? 0 : 1) * pace * 10, length)
    farthest = Math.max(farthest, metre)
    if (gap && metre > gap[0] && metre < gap[1]) continue
    // Who rests long has put the phone away.
    if (isResting && rest[1] > 3600) continue

    const { lat, lng } = course.places[Math.round(metre / course.step)]!
    const slips = slip && !hasSlipped && metre >= slip[0]
    hasSlipped ||= !!slips
    const [east, north] = slips ? slip!.slice(1) : [noise * Math.sin(second / 37), noise * Math.cos(second / 53)]
    waiting.push({ lat: lat + north! / 111_319.5, lng: lng + east! / 95_220, at: second * 1000, heardAt: second })
    if (second < late) continue
    for (const sighting of waiting.splice(0)) progress = advance(progress, sighting, course)
    const choices = choicesOf(progress, course)
    if (choices.length) {
      const right = choices.find(choice => Math.abs(choice - farthest) < 150)
      expect(right).toBeDefined()
      progress = settle(progress, right!)
    }
    if (!progress.doubtedFrom) worst = Math.max(worst, Math.abs(coveredBy(progress, course) - farthest))
  }
  expect(hasFinished(progress, course)).toBe(true)
  return worst
}

test.each<[string, Day]>([
  ['as usual', {}],
  ['on foot', { pace: 1.6 }],
  ['fast', { pace: 5.5 }],
  ['with a drifting receiver', { noise: 20 }],
  ['with a lost glove', { back: [2000, 140] }],
  ['back to the start', { back: [300, 300] }],
  ['far back', { back: [4200, 700] }],
  ['back just before the turn', { back: [4900, 200] }],
  ['resting', { rest: [3000, 900] }],
  ['resting for a night', { rest: [3000, 40_000] }],
  ['resting before the turn', { rest: [4940, 900] }],
  ['with a place that is behind', { slip: [3000, -140, 0] }],
  ['with a place far behind', { slip: [3000, -400, 0] }],
  ['with a place beside the course', { slip: [3000, 0, 60] }],
  ['through a tunnel', { gap: [3000, 4000] }],
  ['unseen at the turn', { gap: [4800, 5400], pace: 2 }],
  ['fast and unseen at the turn', { gap: [4600, 5200], pace: 4.6 }],
  ['with the phone in the pocket', { gap: [1000, 8000], pace: 2.2 }],
  ['with a pocket up to the finish', { gap: [2000, 9990] }],
  ['with a course that comes late', { late: 2200 }],
])('%s, the distance is right on every course', (_, day) => {
  const errors = Object.entries(courses).map(([name, places]) => [name, run(places, day)] as const)
  expect(errors.filter(([, error]) => error > 120)).toEqual([])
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

/** Somebody is seen at some place for two minutes. */
function stay(before: Progress, place: Place, from: number, course: NonNullable<ReturnType<typeof measure>>) {
  const times = Array.from({ length: 13 }, (_, index) => (from + 10 * index) * 1000)
  return times.reduce((progress, at) => advance(progress, { ...place, at, heardAt: at }, course), before)
}

test.each(Object.entries(courses))('who was dark for hours says whether they ran: %s', (name, places) => {
  const course = measure(places)!
  const { length } = course
  const [start, finish] = [course.places[0]!, course.places.at(-1)!]
  const begun = stay(atStart(0), start, 10, course)

  const neverRan = stay(begun, start, 36_000, course)
  expect(hasFinished(neverRan, course)).toBe(false)
  const medals = { ...finish, lat: finish.lat - 0.001 }
  const hasRun = stay(begun, medals, 3600, course)
  const isLoop = name !== 'straight'
  expect(hasFinished(hasRun, course)).toBe(!isLoop)
  if (!isLoop) return
  expect(choicesOf(hasRun, course).at(-1)).toBe(length)
  const settled = settle(hasRun, length)
  expect(hasFinished(settled, course)).toBe(true)
  expect(choicesOf(settled, course)).toEqual([])
})

test('who is first seen on a later lap is asked which it is, and runs on from there', () => {
  const course = measure(courses['four laps'])!
  const places = course.places.slice(Math.round(5900 / course.step)).filter((_, index) => index % 3 === 0)
  let progress = atStart(0)
  const follow = (from: number, to: number) => {
    for (let index = from; index < to; index++)
      progress = advance(progress, { ...places[index]!, at: 2_000_000 + index * 10_000, heardAt: index }, course)
  }
  follow(0, 10)
  const choices = choicesOf(progress, course)
  expect(choices.length).toBeGreaterThan(1)
  progress = settle(
    progress,
    choices.find(choice => Math.abs(choice - 6170) < 50)!,
  )
  follow(10, 40)
  expect(Math.abs(coveredBy(progress, course) - 7070)).toBeLessThan(50)
  expect(choicesOf(progress, course)).toEqual([])
})

test('the places to choose from stay while somebody reads them, unless another is far likelier', () => {
  const course = measure(courses['ten laps'])!
  const weigh = (...weights: number[]): Progress => {
    const guesses = weights.map((weight, lap) => ({ metre: 1000 * lap + 500, runs: weight / 100, rests: 0 }))
    return { ...atStart(0), at: 60_000, doubtedFrom: 0, guesses }
  }
  const offered = choicesOf(weigh(11, 12, 13, 14, 15, 16, 10, 9), course)
  expect(offered).toEqual([500, 1500, 2500, 3500, 4500, 5500])
  expect(choicesOf(weigh(9, 10, 11, 12, 13, 14, 15, 16), course, offered)).toEqual(offered)
  expect(choicesOf(weigh(2, 10, 11, 12, 13, 14, 8, 30), course, offered)).toEqual([...offered.slice(1), 7500])
})

test('a place that is told again has not been run to meanwhile', () => {
  const course = measure(courses['out and back'])!
  const there = { ...at(4800), heardAt: 1 }
  const seen = advance(atStart(0), { ...there, at: 1_600_000 }, course)
  expect(advance(seen, { ...there, at: 1_800_000 }, course)).toBe(seen)
})
