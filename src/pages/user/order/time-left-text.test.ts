import { expect, test } from 'vitest'
import { timeLeftText } from './time-left-text'

const [MINUTE, HOUR, DAY] = [60, 3600, 86_400]

test.each([
  [2 * DAY + 23 * HOUR, '还剩2天23小时0分'],
  [DAY + 30 * MINUTE, '还剩1天0小时30分'],
  [18 * HOUR + 30 * MINUTE, '还剩18小时30分'],
  [61, '还剩1分'],
  [59, ''],
  [-DAY, ''],
  [NaN, ''],
])('%d seconds before a deadline, the time left is shown as "%s"', (left, text) => {
  expect(timeLeftText(1000 + left, '分', 1000)).toBe(text)
})
