import { expect, test } from 'vitest'
import { chartValues, scaleOf } from './report'

const ability = (title: string, fraction: number | string) => ({ title, fraction, copywriting: '' })

test('each grade stands at its own ability, in whatever order the servers list them', () => {
  const abilities = [ability('柔韧性', '5'), ability('身体机能', 3), ability('平衡力', 2)]
  expect(chartValues(abilities)).toEqual([3, 0, 2, 0, 0, 5])
})

test('the marker stands over the dot of its grade', () => {
  const markers = [4, 3, 5, 2, 1, 0].map((fraction, at) => scaleOf(ability('', fraction), at).marker)
  expect(markers).toEqual([57, 57, 97, 37, 17, -3])
})
