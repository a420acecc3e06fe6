import { expect, test } from 'vitest'
import type { Fix } from '@/core/runs/stored'
import { createCheckPointTracker, passStandardMet, readLine, type RoutePoint } from './check-points'
import { createMeter } from './meter'

type Spot = [east: number, north: number]
/** Returns where a runner is after this many metres. */
type Course = (metres: number) => Spot

/** Random numbers from a seed, so that the noise is the same in every run of the tests. */
function dice(seed: number) {
  const roll = () => (seed = (seed * 1_664_525 + 1_013_904_223) >>> 0) / 2 ** 32
  const normal = () => Math.sqrt(-2 * Math.log(roll() + 1e-12)) * Math.cos(2 * Math.PI * roll())
  return { roll, normal }
}

const LATITUDE = 31.2
const placeOf = ([east, north]: Spot) => ({
  latitude: LATITUDE + north / 111_319.5,
  longitude: 122.9 + east / (111_319.5 * Math.cos((LATITUDE * Math.PI) / 180)),
})

const straight: Course = metres => [metres * 0.6, metres * 0.8]
const stadium: Course = metres => {
  const [radius, side] = [36.5, 85.34]
  const bend = Math.PI * radius
  const rest = metres % (2 * (side + bend))
  const half = rest < side + bend ? 1 : -1
  const part = rest % (side + bend)
  if (part < side) return [half * (part - side / 2), -half * radius]
  const angle = (part - side) / radius - Math.PI / 2
  return [half * (side / 2 + radius * Math.cos(angle)), half * radius * Math.sin(angle)]
}
const outAndBack: Course = metres => [0, metres % 2500 < 1250 ? metres % 2500 : 2500 - (metres % 2500)]
const roundTheBlock: Course = metres => {
  const [side, rest] = [Math.floor(metres / 250) % 4, metres % 250]
  return (
    [
      [rest, 0],
      [250, rest],
      [250 - rest, 250],
      [0, 250 - rest],
    ] as Spot[]
  )[side]!
}

interface Receiver {
  /** In m/s. */
  pace?: number
  /** Random error of each single position, in metres (`white`), and an error that changes over minutes (`drift`). */
  white?: number
  drift?: number
  /** Now and then, positions are wrong by 30 to 70 m for some seconds, as between high houses. */
  leaps?: boolean
  /** The runner waits at red lights. */
  stops?: boolean
  /** There are no positions in tunnels. */
  gaps?: boolean
  /** 3 km by car in the middle of the run. */
  rides?: boolean
  seed?: number
}

/** The positions that a phone reports of a runner on a course, once a second. */
function* positions(course: Course, metres: number, receiver: Receiver): Generator<Fix> {
  const { pace = 3, white = 0.7, drift = 3, leaps, stops, gaps, rides, seed = 7 } = receiver
  const { roll, normal } = dice(seed)
  const [off, leap]: [Spot, Spot] = [
    [drift * normal(), drift * normal()],
    [0, 0],
  ]
  let [gone, standing, leaping, hidden, ridden] = [0, 0, 0, 0, rides ? 0 : 3000]
  for (let at = 0; gone < metres; at++) {
    if (stops && standing <= 0 && roll() < 1 / 300) standing = 20 + roll() * 60
    if (ridden < 3000 && gone > metres / 2) ridden += at % 60 < 30 ? 13 : 0
    else if (standing > 0) standing--
    else gone += pace * (1 + 0.08 * Math.sin(at / 50))
    for (const axis of [0, 1] as const) off[axis] = 0.9835 * off[axis] + 0.181 * drift * normal()
    if (leaps && leaping <= 0 && roll() < 1 / 180) {
      leaping = 3 + roll() * 12
      leap[0] = 30 + roll() * 40
      leap[1] = 20 * normal()
    }
    if (--leaping <= 0) leap.fill(0)
    if (gaps && hidden <= 0 && roll() < 1 / 400) hidden = 5 + roll() * 40
    if (--hidden > 0) continue
    const [east, north] = course(gone)
    const car = rides ? Math.min(ridden, 3000) : 0
    yield {
      ...placeOf([east + car + off[0] + leap[0] + white * normal(), north + off[1] + leap[1] + white * normal()]),
      time: 1_700_000_000 + at,
      at,
    }
  }
}

const kilometres: [string, number, Course, Receiver][] = [
  ['5 km under an open sky', 5, straight, { drift: 2 }],
  ['5 km on foot past red lights', 5, straight, { pace: 1.4, stops: true }],
  ['5 km round a stadium', 5, stadium, { pace: 4 }],
  ['10 km out and back several times', 10, outAndBack, { stops: true }],
  ['10 km round the block', 10, roundTheBlock, { drift: 4 }],
  ['10 km with a poor receiver', 10, straight, { white: 5, drift: 0 }],
  ['10 km with a receiver that drifts', 10, straight, { white: 1, drift: 8 }],
  ['10 km between high houses', 10, straight, { leaps: true }],
  ['10 km with a ride in a car', 10, outAndBack, { rides: true }],
  ['a half marathon through tunnels', 21.0975, straight, { gaps: true, stops: true }],
  ['a marathon of three hours', 42.195, stadium, { pace: 3.9 }],
  ['a marathon of six hours', 42.195, outAndBack, { pace: 2.1, stops: true, gaps: true }],
]
test.each(kilometres)(
  'measures the distance of a run with an error below 3 percent: %s',
  (_, length, course, receiver) => {
    for (const seed of [1, 2, 3]) {
      const meter = createMeter()
      for (const fix of positions(course, length * 1000, { ...receiver, seed })) meter.add(fix)
      expect(Math.abs(meter.metres / 1000 / length - 1)).toBeLessThan(0.03)
    }
  },
)

test.each([400, 1000, 5000])('measures a run of about %i m with an error below 12 m', length => {
  for (const more of [0, 7, 14, 21, 28, 35]) {
    const meter = createMeter()
    for (const fix of positions(straight, length + more, { white: 0.3, drift: 0.5 })) meter.add(fix)
    expect(Math.abs(meter.metres - length - more)).toBeLessThan(12)
  }
})

test('adds hardly any distance while a runner stands still or travels during a pause', () => {
  const meter = createMeter()
  const standing = [...positions(() => [0, 0], 1800, { pace: 1, drift: 3 })]
  for (const fix of standing) meter.add(fix)
  expect(meter.metres).toBeLessThan(50)
  const before = meter.metres
  const far = placeOf([5000, 0])
  for (let at = 2000; at < 2060; at++) meter.add({ ...far, at, time: at, ...(at === 2000 && { starts: true }) })
  expect(meter.metres - before).toBeLessThan(15)
})

const route = (course: Course, ...marks: number[]): RoutePoint[] =>
  marks.map(metres => ({ ...placeOf(course(metres)), retreat_rule: '' }))
const everyMetres = (step: number, length: number) => Array.from({ length: length / step + 1 }, (_, at) => at * step)

const north: Course = metres => [0, metres]
const lap: Course = metres => {
  const angle = metres / 160
  return [160 * Math.sin(angle), 160 * (1 - Math.cos(angle))]
}
const LAP_M = 2 * Math.PI * 160
const there: Course = metres => [metres < 1500 ? metres : 3000 - metres, 0]
const parallel: Course = metres => [300, metres]
const cut: Course = metres => (metres < 300 ? [metres, 0] : [600 - metres, 0])

const ways: [string, RoutePoint[], Course, number, number, Receiver?][] = [
  ['on a straight route', route(north, ...everyMetres(250, 2500)), north, 2500, 11],
  [
    'on a straight route with gaps in the signal',
    route(north, ...everyMetres(250, 2500)),
    north,
    2500,
    11,
    { gaps: true },
  ],
  ['on a street 300 m off the route', route(north, ...everyMetres(250, 2500)), parallel, 2500, 0],
  ['on two laps', route(lap, ...everyMetres(LAP_M / 4, LAP_M * 2)), lap, LAP_M * 2, 9],
  ['on one of two laps', route(lap, ...everyMetres(LAP_M / 4, LAP_M * 2)), lap, LAP_M, 5],
  ['out and back', route(there, ...everyMetres(250, 3000)), there, 3000, 13],
  ['after turning round too early', route(there, ...everyMetres(250, 3000)), cut, 600, 2],
  ['with points that are 15 m apart', route(north, 0, 15, 30, 1000), north, 1000, 4],
]
test.each(ways)(
  'counts exactly the check points that a runner has passed: %s',
  (_, points, course, length, passed, receiver = {}) => {
    for (const seed of [1, 2, 3, 4]) {
      const meter = createMeter()
      const tracker = createCheckPointTracker(points)
      for (const fix of positions(course, length + 15, { white: 1.5, drift: 2.5, ...receiver, seed })) {
        meter.add(fix)
        tracker.add(fix, meter.metres)
      }
      expect(tracker.count).toBe(passed)
    }
  },
)

test('counts check points that a runner passed in a straight line while the app was closed', () => {
  const points = route(north, ...everyMetres(250, 3000))
  const meter = createMeter()
  const tracker = createCheckPointTracker(points)
  const whole = [...positions(north, 3010, { drift: 2 })]
  const [left, back] = [whole.findIndex(({ at }) => at > 300), whole.findIndex(({ at }) => at > 640)]
  for (const fix of [...whole.slice(0, left), { ...whole[back]!, starts: true as const }, ...whole.slice(back + 1)]) {
    meter.add(fix)
    tracker.add(fix, meter.metres)
  }
  expect(tracker.count).toBe(13)
  expect(meter.metres).toBeLessThan(2100)
})

test.each([
  ['80%', 8, 10, false],
  ['80%', 9, 10, true],
  ['100%', 9, 10, false],
  ['100%', 10, 10, true],
  ['3', 3, 10, false],
  ['3', 4, 10, true],
  ['', 0, 10, false],
  ['', 1, 10, true],
  ['全部', 9, 10, false],
  ['全部', 10, 10, true],
  ['', 0, 0, false],
])(
  'decides by the rule "%s" whether %d of %d check points are enough to complete a run',
  (standard, passed, points, isMet) => expect(passStandardMet(passed, points, standard)).toBe(isMet),
)

test('reads only valid check points from a route, whatever the servers send', () => {
  expect(readLine('[{"lat":"31.2","lng":122.9,"retreat_rule":"到了"},null,{"lat":"x","lng":1}]')).toEqual([
    { latitude: 31.2, longitude: 122.9, retreat_rule: '到了' },
  ])
  for (const nothing of ['', 'null', '{}', null, undefined, 7]) expect(readLine(nothing)).toEqual([])
})

test('processes a position in less than a millisecond on average, even in a six-hour marathon', () => {
  const fixes = [...positions(straight, 42_195, { pace: 2 })]
  const meter = createMeter()
  const tracker = createCheckPointTracker(route(straight, ...everyMetres(500, 42_000)))
  const start = performance.now()
  for (const fix of fixes) {
    meter.add(fix)
    tracker.add(fix, meter.metres)
  }
  expect((performance.now() - start) / fixes.length).toBeLessThan(1)
})
