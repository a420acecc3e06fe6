import { expect, test } from 'vitest'
import { trackOf } from './result'

test.each([
  ['the way as the server keeps it', '[[122.9,31.2],["122.91","31.21"]]', 2],
  ['places that are none', '[[122.9,31.2],[0,0],[null],["a","b"],7,{"lat":1}]', 1],
  ['no way', '[]', 0],
  ['another record', '{"length":3}', 0],
  ['no record', 'undefined', 0],
])('reads %s', (_, coordinate, places) => {
  const track = trackOf(coordinate)
  expect(track).toHaveLength(places)
  expect(track[0]).toEqual(places ? { latitude: 31.2, longitude: 122.9 } : undefined)
})
