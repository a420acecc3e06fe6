import type { Position } from '@/platform/location'

/** Places along a path, with their height: longitude, latitude, metres. */
export type Path = [number, number, number][]

/** In m/s: 5'40" a kilometre. */
const PACE = 1000 / 340
const METRES = 111_000

/**
 * Where the runner is at a time, as a receiver tells it: trembling by some metres, worse near bridges, and for some
 * seconds nothing under them. It goes by the clock, so that a reload finds the runner where they ought to be.
 */
export function runnerAt(path: Path, now: number): Position | undefined {
  const seconds = now / 1000
  const toBridge = 300 - (seconds % 300)
  if (toBridge < 14) return undefined

  const squeeze = Math.cos((path[0][1] * Math.PI) / 180)
  const lengths = path.slice(1).map(([lng, lat], at) => {
    const [fromLng, fromLat] = path[at]
    return Math.hypot((lng - fromLng) * squeeze, lat - fromLat) * METRES
  })
  const whole = lengths.reduce((sum, length) => sum + length)
  const gone = (seconds * PACE + 6 * Math.sin(seconds / 40)) % (2 * whole)
  let rest = Math.min(gone, 2 * whole - gone)
  let at = 0
  while (at < lengths.length - 1 && rest > lengths[at]) rest -= lengths[at++]
  const between = (axis: 0 | 1 | 2) => path[at][axis] + (path[at + 1][axis] - path[at][axis]) * (rest / lengths[at])

  const accuracy = toBridge < 30 ? 60 : 6 + 4 * Math.sin(seconds / 17)
  const tremble = (phase: number) =>
    (Math.sin(seconds / 9 + phase) * accuracy * 0.25 + 0.5 * Math.sin(seconds * 2.3 + phase)) / METRES
  return {
    coords: {
      latitude: between(1) + tremble(0),
      longitude: between(0) + tremble(2) / squeeze,
      altitude: between(2),
      accuracy,
      speed: PACE,
    },
    timestamp: now,
  }
}
