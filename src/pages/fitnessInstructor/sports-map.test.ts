import { expect, test } from 'vitest'
import { markerOf, roughKilometres } from './sports-map'

const spot = { id: 7, title: '文津路游泳馆', lat: '31.2', lng: 122.9 }

test('shows a common marker for places whose kind has no picture of its own', () => {
  const icon = (marker?: number) => markerOf(spot, false, marker).iconPath.split('/').at(-1)
  expect([undefined, 1, 5, 19, 20].map(icon)).toEqual(['marks.png', '1.png', 'marks.png', '19.png', 'marks.png'])
})

test('rounds distances down to whole kilometres, or to tenths below one kilometre', () => {
  expect([327, 999, '1999', 2000].map(roughKilometres)).toEqual([0.3, 0.9, 1, 2])
})
