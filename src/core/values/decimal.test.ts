import { expect, test } from 'vitest'
import { bcadd, bcdiv, bcmul, bcsub, toThousands } from './decimal'

test('calculates with amounts of money without rounding errors', () => {
  expect(bcadd(0.1, 0.2)).toBe(0.3)
  expect(bcsub(1, 0.99)).toBe(0.01)
  expect(bcsub('59.70', 19.9)).toBe(39.8)
  expect(bcmul('19.9', 3)).toBe(59.7)
  expect(bcdiv(1.2, 0.4)).toBe(3)
  expect(bcdiv(85, 100)).toBe(0.85)
  expect(bcdiv(1.25, 5)).toBe(0.25)
})

test('writes numbers with thousands separators', () => {
  const counts = [12860, '900', '6,651', 0, null, undefined]
  expect(counts.map(toThousands)).toEqual(['12,860', '900', '6,651', '0', '', ''])
})
