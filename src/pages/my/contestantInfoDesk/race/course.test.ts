import { expect, test } from 'vitest'
import { getDistance, snapToCourse, spotIndexToTell, withoutOutliers, type LatLng, type RaceSpot } from './course'

/** Returns the place `east` and `north` metres from a fixed point in the city. */
const at = (east: number, north = 0): LatLng => ({ lat: 31.2 + north / 111_319.5, lng: 122.9 + east / 95_220 })
const line = (length: number, step = 100) => Array.from({ length }, (_, index) => at(index * step))

test("computes distances with the earth's radius at the equator, unless another radius is given", () => {
  expect(getDistance(0, 0, 0, 1)).toBe(111.3195)
  expect(getDistance(0, 0, 0, 1, 6371)).toBe(111.1949)
  expect(getDistance('', '', 0, 0)).toBe(0)
})

test('removes invalid and far-off points from the course of a race', () => {
  const strays = [
    { lat: 0, lng: 0 },
    { lat: 3.12, lng: 122.9 },
    { lat: NaN, lng: NaN },
  ]
  expect(withoutOutliers([...strays, ...line(9)])).toEqual(line(9))
})

test('announces the start line only in the first half of a race, and the finish line only in the second', () => {
  const spot = (name: string, east: number, content = name): RaceSpot => ({
    id: name,
    name,
    address: [at(east).lat, at(east).lng],
    content,
    image: '',
  })
  const spots = [spot('起点', 0), spot('望潮桥', 3000), spot('没有话', 6000, ''), spot('终点', 9000)]
  const told = (east: number, covered: number, list = spots, minutes = 60) =>
    spotIndexToTell(at(east), list, { covered, matchDist: 10, minutes })
  expect([told(90, 0), told(0, 6), told(3000, 3), told(3110, 3), told(6000, 6)]).toEqual([0, -1, 1, -1, -1])
  expect([told(9000, 4), told(9000, 9.9), told(0, 0, [])]).toEqual([-1, 3, -1])
})

test("moves a runner's position onto the drawn line, unless they are off the course", () => {
  const route = { all_spot: line(11), min_spot: [at(0), at(500), at(1000)] }
  const place = snapToCourse(at(310, 20), route)
  expect(place.lat).toBeCloseTo(31.2, 6)
  expect(place.lng).toBeCloseTo(at(300).lng, 6)
  expect(snapToCourse(at(300, 60), route)).toEqual(at(300, 60))
  expect(snapToCourse(at(300, 20), { ...route, min_spot: [at(0)] })).toEqual(at(300))
  // If two points of the drawn line are equally near, the runner is shown at the first.
  expect(snapToCourse(at(0), { all_spot: [at(0)], min_spot: [at(100), at(-100)] }).lng).toBeCloseTo(at(100).lng, 9)
})
