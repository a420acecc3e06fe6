import { expect, test } from 'vitest'
import { samplePositionAt, type SamplePath } from '../src/core/places/sample-path'
import { placeOf, roads, type Point } from './map/ground'
import { addPosition, startTracking } from './run-tracking'

const line = roads[0]!.line.map(placeOf).map(([lng, lat]): SamplePath[number] => [lng, lat, 6])

test('measures a run despite inaccurate positions, and announces every kilometre and the goal', () => {
  const underway = startTracking(60)
  const start = 1_800_000_000_000
  const said: string[] = []
  let answer
  for (let seconds = 0; seconds <= 1800; seconds++) {
    const position = samplePositionAt(line, start + seconds * 1000)
    if (!position) continue
    const { longitude, latitude } = position.coords
    answer = addPosition(underway, { place: [longitude, latitude], seconds, goal: { kilometres: 5 } })
    const { km_one, target_km_half, target_km } = answer
    if (answer.is_broadcast) said.push(km_one + target_km_half + target_km)
  }
  // The sample runner needs 5'40" for a kilometre, which makes 5.3 km in 1800 s.
  expect(answer!.distance).toBeGreaterThan(5.1)
  expect(answer!.distance).toBeLessThan(5.7)
  expect(answer!.speed).toMatch(/^[456]’\d\d$/)
  expect(said).toEqual([
    '您已运动1公里，',
    '您已运动2公里，',
    '距离目标已完成一半。',
    '您已运动3公里，',
    '您已运动4公里，',
    '您已运动5公里，恭喜您，已完成5公里目标。',
  ])
})

test('adds no distance for an impossibly fast move', () => {
  const underway = startTracking(60)
  addPosition(underway, { place: [122.9, 31.2], seconds: 0 })
  expect(addPosition(underway, { place: [122.92, 31.2], seconds: 2 }).distance).toBe(0)
  expect(addPosition(underway, { place: [122.9205, 31.2], seconds: 20 }).distance).toBeCloseTo(0.04)
})

test('does not count the distance that a runner walks while the run is paused', () => {
  const underway = startTracking(60)
  const hear = (lng: number, seconds: number, minute: number) =>
    addPosition(underway, { place: [lng, 31.2], seconds }, minute * 60_000).distance
  hear(122.9, 0, 0)
  expect(hear(122.901, 60, 1)).toBe(0.09)
  // The run was paused for five minutes. What the runner walked meanwhile must not count.
  expect(hear(122.9015, 63, 6.05)).toBe(0.09)
  expect(hear(122.9025, 123, 7)).toBe(0.19)
  // The network was away for an hour. Positions that arrive late must still count.
  expect(hear(122.9035, 183, 67)).toBe(0.28)
  expect(hear(122.9045, 243, 67)).toBe(0.38)
})

test('loses little of the way of a runner who turns back every 100 m', () => {
  const underway = startTracking(60)
  for (let seconds = 0; seconds <= 1000; seconds++) {
    const metres = (seconds * 2.8) % 200
    addPosition(underway, { place: placeOf([Math.min(metres, 200 - metres), 0]), seconds })
  }
  expect(underway.metres / 2800).toBeGreaterThan(0.9)
})

test('takes the latitude into account when it converts degrees into kilometres', () => {
  const underway = startTracking(60)
  addPosition(underway, { place: [13.4, 52.5], seconds: 0 })
  expect(addPosition(underway, { place: [13.41, 52.5], seconds: 240 }).distance).toBeCloseTo(0.67)
})

test.each([3, 5, 8])('measures a run of 5 km correctly even if the positions drift by %d m', drift => {
  let seed = 7
  const roll = () => (seed = (seed * 1_664_525 + 1_013_904_223) >>> 0) / 2 ** 32
  const normal = () => Math.sqrt(-2 * Math.log(roll() + 1e-12)) * Math.cos(2 * Math.PI * roll())
  const underway = startTracking(60)
  const off = [drift * normal(), drift * normal()]
  for (let seconds = 0; seconds <= 1666; seconds++) {
    const metres = seconds * 3
    const way: Point = [metres, 60 * Math.sin(metres / 500)]
    off.forEach((was, axis) => (off[axis] = 0.9835 * was + 0.181 * drift * normal()))
    addPosition(underway, {
      place: placeOf([way[0] + off[0]! + normal() / 2, way[1] + off[1]! + normal() / 2]),
      seconds,
    })
  }
  expect(underway.metres / 1000).toBeGreaterThan(4.95)
  expect(underway.metres / 1000).toBeLessThan(5.08)
})
