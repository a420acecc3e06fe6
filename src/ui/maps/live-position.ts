import { onUnmounted, shallowReactive } from 'vue'
import { fetchAddressAt, clearWatch, watchLocation, type Position } from '@/platform/location'
import { onHide, onShow } from '@/platform/pages'
import { getDistance, type Point } from './geometry'

const FIRST_POSITION_WAIT_MS = 10_000
const FIRST_POSITION_MAX_AGE_MS = 60_000
/**
 * By open page: the latest position that it has received. A new page starts with the last entry, as a phone at rest
 * reports no new position.
 */
const latestPositions = new Map<object, { position: Position; at: number }>()
/** For a call for help: how old a position may be, and how long to wait for a new one. */
const HELP_MAX_AGE_MS = 10_000
const HELP_WAIT_MS = 5000
/** Within this distance, the address isn't looked up again. */
const SAME_ADDRESS_M = 100

/** Where the phone is, for as long as the page is open. */
export interface LivePosition {
  point?: Point
  /** `point` with its accuracy, altitude and time. */
  position?: Position
  /** Address of `point`, such as "Quenlo市鹭洲区鸢江南路128号". Empty without `named`, and until it is known. */
  address: string
  /** Positions are denied, or turned off in the app. */
  isHidden: boolean
  /** The position, for use in a request. Waits a while for the first one. */
  now(patience?: number): Promise<Point | undefined>
  /** The position for a call for help. Looks for a new one, as a phone that was locked still has an old one. */
  fresh(): Promise<Point | undefined>
  /** Time of the latest position, in ms. */
  heardAt: number
}

/**
 * Watches the phone's position for a whole page: markers show `point`, and requests read `await own.now()`. It goes on
 * while other pages cover this one, unless `whileShown` is set.
 */
export function useLivePosition({ named = false, whileShown = false } = {}): LivePosition {
  const waiting = new Set<() => void>()
  /** The point whose address was requested last. `name` is that address, or empty until the reply. */
  let street: { point: Point; name: string } | undefined

  const own: LivePosition = shallowReactive({
    point: undefined,
    position: undefined,
    address: '',
    isHidden: false,
    async now(patience = FIRST_POSITION_WAIT_MS) {
      if (!own.point && !own.isHidden) await heardWithin(patience)
      return own.point
    },
    heardAt: 0,
    async fresh() {
      if (own.isHidden || Date.now() - own.heardAt < HELP_MAX_AGE_MS) return own.point
      // While the phone is at rest, a running watch reports no new position. So start a new watch.
      if (watched !== undefined) clearWatch(watched)
      listen(0)
      // A locked phone finds no position: stop waiting, and use the latest one.
      const locked = new Promise(done => document.addEventListener('visibilitychange', done, { once: true }))
      await Promise.race([heardWithin(HELP_WAIT_MS), locked])
      return own.point
    },
  })

  const heardWithin = (patience: number) =>
    new Promise<void>(done => {
      waiting.add(done)
      setTimeout(done, patience)
    })
  function answer() {
    for (const done of waiting) done()
    waiting.clear()
  }

  function found(position: Position, at: number) {
    latestPositions.set(own, { position, at })
    const { latitude, longitude } = position.coords
    const point = { latitude, longitude }
    if (street && getDistance(point, street.point) >= SAME_ADDRESS_M) street = undefined
    Object.assign(own, { position, point, address: street?.name ?? '', isHidden: false, heardAt: at })
    answer()
    if (named && !street) void findStreet(point)
  }

  async function findStreet(point: Point) {
    const asked = (street = { point, name: '' })
    const address = await fetchAddressAt(point).catch(() => undefined)
    if (street !== asked) return
    if (!address) return void (street = undefined)
    const { city, district, street: road, streetNum } = address
    own.address = asked.name = [city, district, road, streetNum].join('')
  }

  let watched: number | undefined
  function listen(maximumAge: number) {
    watched = watchLocation(
      { highAccuracy: true, maximumAge },
      // The phone may report a position from its cache: store when it was found, not the present time.
      position => found(position, maximumAge ? Math.min(position.timestamp, Date.now()) : Date.now()),
      ({ code }) => {
        if (code !== 1 || own.point) return
        own.isHidden = true
        answer()
      },
    )
  }
  function start() {
    if (watched !== undefined) return
    const known = [...latestPositions.values()].at(-1)
    listen(FIRST_POSITION_MAX_AGE_MS)
    if (known) found(known.position, known.at)
  }
  function stop() {
    if (watched !== undefined) clearWatch(watched)
    latestPositions.delete(own)
    watched = undefined
  }
  start()
  onShow(() => {
    // If the phone had denied its position, ask again: the user may have allowed it meanwhile.
    if (own.isHidden) stop()
    own.isHidden = false
    start()
  })
  if (whileShown) onHide(stop)
  onUnmounted(stop)
  return own
}
