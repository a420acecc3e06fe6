import { expect, test } from 'vitest'
import { createStepDetector } from './sensors'

/**
 * Returns how many steps are counted in ten seconds if the phone swings `steps` times a second. The swing changes the
 * measured acceleration by up to `swing` (m/s²), and the sensor adds some noise.
 */
function count(steps: number, swing: number) {
  const isStep = createStepDetector()
  let counted = 0
  for (let time = 0; time < 10_000; time += 16) {
    const trembling = Math.sin(time * 1.7) * 0.3
    if (isStep(9.81 + swing * Math.sin((time / 1000) * steps * 2 * Math.PI) + trembling, time)) counted++
  }
  return counted
}

test.each([
  ['during a stroll', 1.6, 2, 16],
  ['during a brisk walk', 2, 3.5, 20],
  ['during a run', 3, 10, 30],
  ['while the phone lies on a table', 0, 0, 0],
  ['during a bus ride', 12, 0.8, 0],
])('counts the right number of steps %s', (_, steps, swing, expected) => {
  expect(Math.abs(count(steps, swing) - expected)).toBeLessThanOrEqual(1)
})
