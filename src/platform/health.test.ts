import { expect, test } from 'vitest'
import { heartRateIn } from './health'

test.each([
  ['SampleSet{SamplePoint{heart_rate [1798023600, 1798023605, 151.6]}}', 152],
  ['SampleSet{[1, 2, 3]}', undefined],
  ['SamplePoint without a list', undefined],
  ['', undefined],
])('reads the heart rate from the text %j: %s', (text, heart) => {
  expect(heartRateIn(text)).toBe(heart)
})
