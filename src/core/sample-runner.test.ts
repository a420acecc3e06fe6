import { expect, test } from 'vitest'
import { runnerAt, type Path } from './sample-runner'

/** 4 km to the east. */
const path: Path = Array.from({ length: 41 }, (_, at) => [122.9 + at * 0.00105, 31.2, 5])

const metres = (from: { longitude: number; latitude: number }, to: { longitude: number; latitude: number }) =>
  Math.hypot((to.longitude - from.longitude) * 95_000, (to.latitude - from.latitude) * 111_000)

test('the sample runner keeps a pace, trembles as a receiver does and is gone under bridges', () => {
  const start = 1_800_000_000_000
  const hour = Array.from({ length: 3600 }, (_, at) => runnerAt(path, start + at * 1000))
  const seen = hour.filter(position => !!position)

  expect(seen.length).toBeGreaterThan(3300)
  expect(seen.length).toBeLessThan(3600)
  for (let at = 60; at < hour.length; at += 60) {
    const [from, to] = [hour[at - 60], hour[at]]
    // But for the turn at the end of the path, a minute is about 180 m.
    if (from && to) expect(metres(from.coords, to.coords)).toBeLessThan(240)
  }
  const steps = hour.slice(1).flatMap((to, at) => (hour[at] && to ? metres(hour[at].coords, to.coords) : []))
  expect(Math.max(...steps)).toBeLessThan(25)
  expect(steps.reduce((sum, step) => sum + step) / steps.length).toBeGreaterThan(2.5)
})
