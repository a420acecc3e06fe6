import { expect, test } from 'vitest'
import { bodyOf, getAngle, includedAngle, wholeBody } from './body'

const at = (x: number, y: number, lihood = 1) => ({ x, y, lihood })
const turned = (degrees: number) =>
  at(300 + 170 * Math.cos((degrees * Math.PI) / 180), 400 + 170 * Math.sin((degrees * Math.PI) / 180))

test('computes the angle at a joint without rounding errors', () => {
  const middle = at(300, 400)
  for (const degrees of [20, 30, 80, 90, 155, 170, 180]) {
    for (let first = 0; first < 360; first += 7)
      expect(includedAngle(middle, turned(first), turned(first + degrees))).toBe(degrees)
  }
  expect(includedAngle(middle, middle, turned(0)) < 80).toBe(false)
})

test.each([
  [[1, 1, 1, 1, 1], true],
  [[0.991, 0.991, 0.99, 0.99, 0.99], true],
  [[0.99, 0.99, 0.99, 0.99, 0.99], false],
  [[0.9909, 0.9909, 0.99, 0.99, 0.99], false],
  [[1, 1, 1, 1, 0.9], false],
])('detects whether the whole body is in view from the certainties of nose, wrists and ankles: %o', (surely, whole) => {
  const seen = new Map([0, 15, 16, 27, 28].map((point, index) => [point, surely[index]]))
  expect(wholeBody(Array.from({ length: 33 }, (_, point) => at(0, 0, seen.get(point) ?? 0)))).toBe(whole)
})

test.each([
  [at(10, 0), 0],
  [at(0, 10), 90],
  [at(-10, 0), 180],
  [at(0, -10), 270],
  [at(0, 0), 0],
])('the direction from the hip to a shoulder at %o is %i degrees', (shoulder, direction) => {
  const frame = Array.from({ length: 33 }, (_, point) => (point === 12 ? shoulder : at(0, 0)))
  expect(getAngle(bodyOf(frame))).toBe(direction)
})
