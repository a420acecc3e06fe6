import { readonly, ref } from 'vue'
import { request } from '@/platform/http'
import { phonePositions, usePositionSource, type LocationFailure, type Position } from '@/platform/location'
import { hasLocalServers } from '@/platform/stand-in'
import { readStorage, writeStorage } from '@/platform/storage'

/** Places along a path, with their height: longitude, latitude, metres. */
export type Path = [number, number, number][]

const PATIENCE = 3000

/** When this phone last had a position: a run that is taken up after a restart without one goes on in no sample. */
const POSITIONED = 'positionedAt'
const NO_DESK = 2 * 3600_000

const shown = ref(false)
/** The positions are those of a sample: screens that show them say so. */
export const isSampleRunner = readonly(shown)

/**
 * At a desk there is no position. The local servers then lend a runner on the river path. A real position is always
 * preferred, and once there was one, a lost signal is no desk.
 */
export function lendSampleRunner() {
  if (!hasLocalServers) return
  let isReal = Date.now() - (readStorage<number>(POSITIONED) ?? 0) < NO_DESK

  usePositionSource({
    ...phonePositions,
    watch(options, found, failed) {
      let isStopped = false
      let timer: ReturnType<typeof setInterval> | undefined

      async function lend(failure?: LocationFailure) {
        if (timer) return
        const path = isReal ? undefined : await riverPath()
        if (isStopped || timer) return
        if (!path || isReal) return failure && failed(failure)
        shown.value = true
        const report = () => {
          const position = runnerAt(path, Date.now())
          if (position) found(position)
        }
        timer = setInterval(report, 1000)
        report()
      }

      const stopPhone = phonePositions.watch(
        options,
        position => {
          clearInterval(timer)
          timer = undefined
          shown.value = false
          isReal = true
          notePosition()
          found(position)
        },
        lend,
      )
      // A desk may search for half a minute before it says so. Somebody who is still asked is not hurried.
      const patience = setInterval(async () => {
        if ((await phonePositions.permission()) === 'prompt') return
        clearInterval(patience)
        void lend()
      }, PATIENCE)

      return () => {
        isStopped = true
        stopPhone()
        clearInterval(patience)
        clearInterval(timer)
      }
    },
  })
}

function notePosition() {
  const now = Date.now()
  if (Math.abs(now - (readStorage<number>(POSITIONED) ?? 0)) > 60_000) writeStorage(POSITIONED, now)
}

let fetched: Promise<Path | undefined> | undefined
const riverPath = () =>
  (fetched ??= request<Path>({ url: '/map/runner' }).then(
    ({ statusCode, data }) => (statusCode === 200 ? data : undefined),
    () => (fetched = undefined),
  ))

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
