import { expect, test } from 'vitest'
import { UNKNOWN } from '@/core/values/decimal'
import { altitudeTexts, addAltitudeReading } from './altitude'
import { clockText, passedSeconds } from '@/ui/runs/run-clock'
import { updateFigures, type CoordinateData } from './figures'
import { readGoal, reachedFraction } from './goal'
import { newRun } from './run'
import { signalBars } from '@/ui/runs/signal'
import { addPoint, readRoute } from './track'

const data: CoordinateData = { distance: '1.2', speed: '6’05', kilocalorie: 80, lat: 0, lng: 0 }
const answer = (part: Partial<CoordinateData>) => ({ ...data, ...part })

test("updates distance, pace and energy from the servers' replies, even if these arrive out of order", () => {
  const run = newRun()
  updateFigures(run, answer({ lat: '31.2', lng: 122.9 }))
  expect(run).toMatchObject({
    distanceNum: '1.20',
    pace: "6'05''",
    calories: 80,
    track: [{ latitude: 31.2, longitude: 122.9 }],
  })

  updateFigures(run, answer({ distance: 1.1, speed: 0 }))
  expect(run).toMatchObject({ distanceNum: '1.20', pace: '0' })
  expect(run.track).toHaveLength(1)

  const before = JSON.stringify(run)
  updateFigures(run, {})
  updateFigures(run, null)
  expect(JSON.stringify(run)).toBe(before)
})

test('speaks the distance and time of a run aloud only if the servers ask for it', () => {
  const words = { every_km_title: '用时六分。', km_one: '一公里，', every_minutes: '' }
  expect(updateFigures(newRun(), answer({ ...words, is_broadcast: '1' }))).toBe('一公里，用时六分。')
  expect(updateFigures(newRun(), answer({ ...words, is_broadcast: 0 }))).toBe('')
})

test('announces the distance of the whole run, including the part before an interruption', () => {
  const run = { ...newRun(), distanceNum: '4.90', earlier: { kilometres: 4.9, calories: 300 } }
  run.goal = { targetKey: 1, targetTime: 10, targetValue: '10' }
  expect(updateFigures(run, answer({ distance: 0.05 }))).toBe('')
  expect(updateFigures(run, answer({ distance: 0.12 }))).toBe('距离目标已完成一半。您已运动5公里。')
  const words = { km_one: '您已运动1公里，', every_km_title: '用时六分。', every_minutes: '已运动30分钟。' }
  expect(updateFigures(run, answer({ ...words, distance: 1, is_broadcast: 1 }))).toBe('已运动30分钟。')
  expect(run.calories).toBe(380)
})

test.each([
  ['before the first reading', [], [UNKNOWN, '0.00', '0.00']],
  ['without changes until the third reading', [0, 7], ['30', '0', '0']],
  ['after climbing and descending', [10, 15, 12], ['32', '5', '3']],
  ['despite an invalid reading', [10, 15, NaN, 30, 31], ['36', '6', '0']],
])('shows altitude, climb and descent of a run: %s', (_, readings, expected) => {
  const altitude = { ...newRun().altitude, base: readings.length && 30 }
  for (const reading of readings) addAltitudeReading(altitude, reading)
  expect(altitudeTexts(altitude)).toEqual(expected)
})

test.each([
  [{ distance: '5.00', minutes: '30' }, { targetKey: 1, targetTime: 5, targetValue: '5' }, 0.5],
  [{ distance: null, minutes: '30' }, { targetKey: 2, targetTime: 1800, targetValue: '30:00' }, 1],
  [{ distance: null, minutes: null }, undefined, 0],
])('computes how much of the goal %o a runner has reached', (chosen, expected, part) => {
  const goal = readGoal(chosen)
  expect(goal).toEqual(expected)
  expect(goal ? reachedFraction(goal, 2.5, 2000) : 0).toBe(part)
})

test('counts the time of a run even while the phone sleeps, but not during pauses', () => {
  expect(passedSeconds({ passed: 59_900 })).toBe(59)
  expect(passedSeconds({ passed: 60_000, since: 1000 }, 3_601_000)).toBe(3660)
  // Somebody has set the phone's clock back.
  expect(passedSeconds({ passed: 60_000, since: 5000 }, 1000)).toBe(60)
  expect([0, 59, 3725, 360_000].map(clockText)).toEqual(['00:00:00', '00:00:59', '01:02:05', '100:00:00'])
})

test('shows one to three bars for the accuracy of a position', () => {
  expect([undefined, 400, 300, 150, 100, 5].map(signalBars)).toEqual([1, 1, 1, 2, 3, 3])
})

test('reduces the track of a long run to 2000 points without losing its shape', () => {
  const run = newRun()
  // Six hours on a winding path, 3 m at a time.
  const pointAt = (step: number) => ({ latitude: 31.2 + Math.sin(step / 300) / 200, longitude: 122.9 + step / 35_000 })
  for (let step = 0; step < 21_600; step++) addPoint(run, pointAt(step))
  const { track } = run

  expect(track.length).toBeLessThanOrEqual(2000)
  expect([track[0], track.at(-1)]).toEqual([pointAt(0), pointAt(21_599)])
  for (let step = 0; step < 21_600; step += 500) {
    const { latitude, longitude } = pointAt(step)
    const next = track.findIndex(point => point.longitude >= longitude)
    const [from, to] = [track[Math.max(next - 1, 0)], track[next]]
    const part = (longitude - from.longitude) / (to.longitude - from.longitude || 1)
    const drawn = from.latitude + (to.latitude - from.latitude) * part
    expect(Math.abs(drawn - latitude) * 111_000).toBeLessThan(15)
  }
})

test.each([
  [undefined, 0],
  ['no JSON', 0],
  ['{"latitude":1,"longitude":2}', 0],
  ['[null,{"latitude":"x","longitude":2},{"latitude":"1","longitude":2}]', 1],
])('reads only the valid points of a route from the text %s', (text, count) => {
  expect(readRoute(text)).toHaveLength(count)
})

test('leaves height gained during a pause out of the climb of a run', () => {
  const altitude = { base: 100, readings: 0, last: 0, climb: 0, descent: 0 }
  for (const reading of [0, 3, 6]) addAltitudeReading(altitude, reading)
  addAltitudeReading(altitude, 40, true)
  addAltitudeReading(altitude, 43)
  expect(altitudeTexts(altitude)).toEqual(['143', '9', '0'])
})
