import { expect, test } from 'vitest'
import { distanceText, energyText, paceText } from './treadmill'
import { cadenceText, timeText } from './treadmill-result'

test('a thousand steps in six and a half minutes', () => {
  const distance = distanceText(1000)
  expect([distance, energyText(distance), timeText(390), cadenceText(390, 1000)]).toEqual([
    '0.65',
    '45.50',
    '00:06:30',
    '153.85',
  ])
})

test.each([
  ['android', 390, '0.65', "10'15''"],
  ['ios', 390, '0.65', "10'00''"],
  ['android', 9, '0.65', 'before'],
  ['android', 390, '0.00', 'before'],
  ['ios', 390, '0.00', '-'],
  ['android', 36_000, '0.01', '-'],
] as const)('the pace on %s after %d s and %s km is %s', (system, seconds, distance, pace) => {
  expect(paceText(system, seconds, distance, 'before')).toBe(pace)
})

test('an hour is written without a zero before it', () => expect(timeText(3661)).toBe('1:01:01'))
