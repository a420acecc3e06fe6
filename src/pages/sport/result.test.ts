import { expect, test } from 'vitest'
import { trackOf } from './result'

test.each([
  ['valid coordinates', '[[122.9,31.2],["122.91","31.21"]]', 2],
  ['coordinates that are mostly invalid', '[[122.9,31.2],[0,0],[null],["a","b"],7,{"lat":1}]', 1],
  ['an empty list', '[]', 0],
  ['a record that is no list', '{"length":3}', 0],
  ['text that is no JSON', 'undefined', 0],
])('reads the valid points of a track from %s', (_, coordinate, places) => {
  const track = trackOf(coordinate)
  expect(track).toHaveLength(places)
  expect(track[0]).toEqual(places ? { latitude: 31.2, longitude: 122.9 } : undefined)
})
