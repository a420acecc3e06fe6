import type { Position } from '@/platform/location'

/** Places along a path: longitude, latitude, and altitude in metres. */
export type SamplePath = [number, number, number][]

/** Speed of the sample runner: 5 minutes 40 seconds per kilometre. */
const SPEED_MPS = 1000 / 340
const METRES_PER_DEGREE = 111_000

/**
 * The sample runner's position at a time, as inexact as that of a phone: some metres off, more so near bridges, and
 * undefined for some seconds below them. It depends only on the time, so a reload doesn't interrupt the run.
 */
export function samplePositionAt(path: SamplePath, now: number): Position | undefined {
  const seconds = now / 1000
  const toBridge = 300 - (seconds % 300)
  if (toBridge < 14) return undefined

  const squeeze = Math.cos((path[0][1] * Math.PI) / 180)
  const lengths = path.slice(1).map(([lng, lat], at) => {
    const [fromLng, fromLat] = path[at]
    return Math.hypot((lng - fromLng) * squeeze, lat - fromLat) * METRES_PER_DEGREE
  })
  const whole = lengths.reduce((sum, length) => sum + length)
  const gone = (seconds * SPEED_MPS + 6 * Math.sin(seconds / 40)) % (2 * whole)
  let rest = Math.min(gone, 2 * whole - gone)
  let at = 0
  while (at < lengths.length - 1 && rest > lengths[at]) rest -= lengths[at++]
  const between = (axis: 0 | 1 | 2) => path[at][axis] + (path[at + 1][axis] - path[at][axis]) * (rest / lengths[at])

  const accuracy = toBridge < 30 ? 60 : 6 + 4 * Math.sin(seconds / 17)
  const tremble = (phase: number) =>
    (Math.sin(seconds / 9 + phase) * accuracy * 0.25 + 0.5 * Math.sin(seconds * 2.3 + phase)) / METRES_PER_DEGREE
  return {
    coords: {
      latitude: between(1) + tremble(0),
      longitude: between(0) + tremble(2) / squeeze,
      altitude: between(2),
      accuracy,
      speed: SPEED_MPS,
    },
    timestamp: now,
  }
}
