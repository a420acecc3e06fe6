import { expect, test } from 'vitest'
import { chartValues, scaleOf } from './report'

const ability = (title: string, fraction: number | string) => ({ title, fraction, copywriting: '' })

test('puts each grade at its corner of the radar chart, in whatever order the servers list them', () => {
  const abilities = [ability('柔韧性', '5'), ability('身体机能', 3), ability('平衡力', 2)]
  expect(chartValues(abilities)).toEqual([3, 0, 2, 0, 0, 5])
})

test("marks the user's grade at its place on the scale of each ability", () => {
  const markers = [4, 3, 5, 2, 1, 0].map((fraction, at) => scaleOf(ability('', fraction), at).marker)
  expect(markers).toEqual([57, 57, 97, 37, 17, -3])
})
