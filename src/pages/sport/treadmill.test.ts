import { expect, test } from 'vitest'
import { distanceOf, energyOf } from '@/core/results/workout-results'
import { paceOf } from './treadmill'
import { cadenceText, timeText } from './treadmill-result'

test('computes the figures of a treadmill run from its steps and time', () => {
  const distance = distanceOf(1000)
  expect([distance, energyOf(distance), timeText(390), cadenceText(390, 1000)]).toEqual([
    '0.65',
    '45.50',
    '00:06:30',
    '153.85',
  ])
})

test.each([
  [390, '0.65', "10'00''"],
  [330, '1.00', "5'30''"],
  [0, '0.65', '-'],
  [390, '0.00', '-'],
  [36_000, '0.01', '-'],
])('the pace after %d s and %s km is %s', (seconds, distance, pace) => expect(paceOf(seconds, distance)).toBe(pace))

test('writes times over an hour without a leading zero', () => expect(timeText(3661)).toBe('1:01:01'))
