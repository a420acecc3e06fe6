import { readonly, ref } from 'vue'
import { request } from '@/platform/http'
import { phonePositions, usePositionSource, type LocationFailure, type Position } from '@/platform/location'
import { hasLocalServers } from '@/platform/stand-in'
import { readStorage, writeStorage } from '@/platform/storage'
import { homeCentre } from './city'
import type { Path } from './sample-path'

const PATIENCE = 3000

/** When this phone last had a position: a run that is taken up after a restart without one goes on in no sample. */
const POSITIONED = 'positionedAt'
const NO_DESK = 2 * 3600_000

type Spot = Pick<Position['coords'], 'latitude' | 'longitude'>
/** For somebody far from the sample city: where they were first heard, and where in it they go on once they move. */
interface Way {
  from: Position['coords']
  to: Spot
}
const WAY = 'sampleWay'

const METRES = 111_000
const squeeze = ({ latitude }: Spot) => Math.cos((latitude * Math.PI) / 180)
/** Within some 50 km. */
const isNear = (one: Spot, other: Spot) =>
  Math.hypot(one.latitude - other.latitude, one.longitude - other.longitude) < 0.5

const shown = ref(false)
/** The positions are those of a sample: screens that show them say so. */
export const isSampleRunner = readonly(shown)
const steps = ref(false)
/** The same for steps. */
export const areSampleSteps = readonly(steps)

/**
 * At a desk there is no position, or one that never moves, far from the sample city. The local servers then lend a runner on
 * the river path. Whoever moves is preferred, wherever on earth, and after that a lost signal is no desk.
 */
export function lendSampleRunner() {
  if (!hasLocalServers) return
  lendSteps()
  let isReal = Date.now() - (readStorage<number>(POSITIONED) ?? 0) < NO_DESK
  let way = (isReal && readStorage<Way>(WAY)) || undefined
  /** Where the runner is. */
  let spot: Spot = homeCentre

  /** The way that somebody goes elsewhere, in the sample city; nothing as long as they stand still. */
  function inCity(position: Position): Position | undefined {
    const { coords } = position
    if (isNear(coords, homeCentre)) return position
    // Whoever is suddenly in another city has not run there.
    if (!way || !isNear(coords, way.from)) way = { from: coords, to: spot }
    const { from } = way
    const north = coords.latitude - from.latitude
    const east = (coords.longitude - from.longitude) * squeeze(from)
    if (!isReal) {
      if (Math.hypot(north, east) * METRES <= from.accuracy + coords.accuracy) return undefined
      way.to = spot
    }
    writeStorage(WAY, way)
    const { to } = way
    const place = { latitude: to.latitude + north, longitude: to.longitude + east / squeeze(to) }
    return { ...position, coords: { ...coords, ...place } }
  }

  usePositionSource({
    ...phonePositions,
    watch(options, found, failed) {
      let isStopped = false
      let timer: ReturnType<typeof setInterval> | undefined

      async function lend(failure?: LocationFailure) {
        if (timer) return
        const runner = isReal ? undefined : await findRunner()
        if (isStopped || timer) return
        if (!runner || isReal) return failure && failed(failure)
        shown.value = true
        const report = () => {
          const position = isReal ? undefined : runner(Date.now())
          if (!position) return
          spot = position.coords
          found(position)
        }
        timer = setInterval(report, 1000)
        report()
      }

      const stopPhone = phonePositions.watch(
        options,
        heard => {
          const position = inCity(heard)
          if (!position) return void lend()
          clearInterval(timer)
          timer = undefined
          shown.value = false
          isReal = true
          notePosition()
          found(position)
        },
        lend,
      )
      // A desk may search for half a minute before it says so, and not everybody answers whether it may.
      const patience = setTimeout(lend, shown.value ? 0 : PATIENCE)

      return () => {
        isStopped = true
        stopPhone()
        clearTimeout(patience)
        clearInterval(timer)
      }
    },
  })
}

/** A desk feels no movement, and plain http tells of none: there, the runner's steps count. */
function lendSteps() {
  const stepping = setInterval(() => {
    steps.value = shown.value
    for (const x of shown.value ? [14, 6] : [])
      dispatchEvent(Object.assign(new Event('devicemotion'), { accelerationIncludingGravity: { x } }))
  }, 350)
  addEventListener('devicemotion', ({ isTrusted, accelerationIncludingGravity: pull }) => {
    if (!isTrusted || pull?.x == null) return
    clearInterval(stepping)
    steps.value = false
  })
}

function notePosition() {
  const now = Date.now()
  if (Math.abs(now - (readStorage<number>(POSITIONED) ?? 0)) > 60_000) writeStorage(POSITIONED, now)
}

type Runner = (now: number) => Position | undefined
let fetched: Promise<Runner | undefined> | undefined
const findRunner = () =>
  (fetched ??= Promise.all([request<Path>({ url: '/map/runner' }), import('./sample-path')]).then(
    ([{ statusCode, data }, { runnerAt }]) => (statusCode === 200 ? now => runnerAt(data, now) : undefined),
    () => (fetched = undefined),
  ))
