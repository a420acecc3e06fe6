import { expect, test } from 'vitest'
import { heartIn } from './health'

test.each([
  ['SampleSet{SamplePoint{heart_rate [1798023600, 1798023605, 151.6]}}', 152],
  ['SampleSet{[1, 2, 3]}', undefined],
  ['SamplePoint without a list', undefined],
  ['', undefined],
])('the heart rate in %s is %s', (text, heart) => {
  expect(heartIn(text)).toBe(heart)
})
