import { readonly, ref, watch } from 'vue'
import { request } from '@/platform/http'
import { phonePositions, setPositionSource, type LocationFailure, type Position } from '@/platform/location'
import { hasMockServer } from '@/platform/mock-phone'
import { readStorage, writeStorage } from '@/platform/storage'
import { homeCityCentre } from './city'
import type { SamplePath } from './sample-path'

const PHONE_TIMEOUT_MS = 3000

/**
 * Holds the time at which this phone last had a real position. A run that is resumed soon after must not continue with
 * positions of the sample runner.
 */
const POSITIONED_KEY = 'positionedAt'
const KEEPS_OWN_POSITION_MS = 2 * 3600_000

type Spot = Pick<Position['coords'], 'latitude' | 'longitude'>
/**
 * For users far from the sample city: where they began to move, and the place in the sample city that stands for it.
 */
interface Relocation {
  from: Spot
  to: Spot
}
const RELOCATION_KEY = 'sampleWay'

/**
 * Slowest speed (m/s) that counts as real movement. Laptops report no speed at all, however far their position jumps.
 */
const WALKING_SPEED = 1

const squeeze = ({ latitude }: Spot) => Math.cos((latitude * Math.PI) / 180)
/** Whether two places are within some 50 km of each other. */
const isNear = (one: Spot, other: Spot) =>
  Math.hypot(one.latitude - other.latitude, one.longitude - other.longitude) < 0.5

/**
 * Holds whether the sample runner is in use. So the simulated steps on the treadmill go on after a reload, though the
 * treadmill's page never locates the phone.
 */
const IS_SAMPLE_KEY = 'sampleRunner'

const isSample = ref(false)
/** Whether the positions are those of the sample runner. Pages that show them say so. */
export const isSampleRunner = readonly(isSample)
const areStepsSampled = ref(false)
/** Whether the steps are those of the sample runner. */
export const areSampleSteps = readonly(areStepsSampled)

/**
 * With the mock server, replaces missing positions by those of a sample runner on the river path. At a desk there is no
 * position, or one without a speed, far from the sample city. Users who really move, anywhere on earth, get their own
 * positions, and from then on also when the signal is lost.
 */
export function simulateRunner() {
  if (!hasMockServer) return
  isSample.value = readStorage(IS_SAMPLE_KEY) === true
  watch(isSample, isUsed => writeStorage(IS_SAMPLE_KEY, isUsed))
  simulateSteps()
  let isReal = Date.now() - (readStorage<number>(POSITIONED_KEY) ?? 0) < KEEPS_OWN_POSITION_MS
  let relocation = (isReal && readStorage<Relocation>(RELOCATION_KEY)) || undefined
  /** Last position of the sample runner. */
  let spot: Spot = homeCityCentre

  /** Moves a position from elsewhere into the sample city. Returns undefined as long as the user stands still. */
  function inCity(position: Position): Position | undefined {
    const { coords } = position
    if (isNear(coords, homeCityCentre)) return position
    if (!isReal && (coords.speed ?? 0) < WALKING_SPEED) return undefined
    // A user who is suddenly in another city hasn't run there. From now on, their movement is measured from that place.
    if (!isReal || !relocation || !isNear(coords, relocation.from)) {
      relocation = { from: coords, to: spot }
      writeStorage(RELOCATION_KEY, relocation)
    }
    const { from, to } = relocation
    const north = coords.latitude - from.latitude
    const east = (coords.longitude - from.longitude) * squeeze(from)
    const place = { latitude: to.latitude + north, longitude: to.longitude + east / squeeze(to) }
    return { ...position, coords: { ...coords, ...place } }
  }

  setPositionSource({
    ...phonePositions,
    watch(options, found, failed) {
      let isStopped = false
      let timer: ReturnType<typeof setInterval> | undefined

      async function startSampleRunner(failure?: LocationFailure) {
        if (timer) return
        const runner = isReal ? undefined : await findRunner()
        if (isStopped || timer) return
        if (!runner || isReal) return failure && failed(failure)
        isSample.value = true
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
          if (!position) return void startSampleRunner()
          clearInterval(timer)
          timer = undefined
          isSample.value = false
          isReal = true
          notePosition()
          found(position)
        },
        startSampleRunner,
      )
      // Starts the sample runner if no position comes soon: a computer may search for half a minute before it fails,
      // and users may not answer whether the app may locate them.
      const timeout = setTimeout(startSampleRunner, isSample.value ? 0 : PHONE_TIMEOUT_MS)

      return () => {
        isStopped = true
        stopPhone()
        clearTimeout(timeout)
        clearInterval(timer)
      }
    },
  })
}

/**
 * Simulates steps while the sample runner is used, until the device reports real movement. Computers have no such
 * sensor, and over plain http no browser reports any.
 */
function simulateSteps() {
  const stepping = setInterval(() => {
    areStepsSampled.value = isSample.value
    for (const x of isSample.value ? [14, 6] : [])
      dispatchEvent(Object.assign(new Event('devicemotion'), { accelerationIncludingGravity: { x } }))
  }, 350)
  addEventListener('devicemotion', ({ isTrusted, accelerationIncludingGravity: pull }) => {
    if (!isTrusted || pull?.x == null) return
    clearInterval(stepping)
    areStepsSampled.value = false
  })
}

function notePosition() {
  const now = Date.now()
  if (Math.abs(now - (readStorage<number>(POSITIONED_KEY) ?? 0)) > 60_000) writeStorage(POSITIONED_KEY, now)
}

type Runner = (now: number) => Position | undefined
let fetched: Promise<Runner | undefined> | undefined
const findRunner = () =>
  (fetched ??= Promise.all([request<SamplePath>({ url: '/map/runner' }), import('./sample-path')]).then(
    ([{ statusCode, data }, { samplePositionAt }]) =>
      statusCode === 200 ? now => samplePositionAt(data, now) : undefined,
    () => (fetched = undefined),
  ))
