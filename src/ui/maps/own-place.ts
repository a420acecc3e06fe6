import { onUnmounted, shallowReactive } from 'vue'
import { addressOf, clearWatch, watchLocation, type Position } from '@/platform/location'
import { onHide, onShow } from '@/platform/pages'
import { getDistance, type Point } from './geometry'

/** For so long (ms) a request waits for the first position. */
const PATIENCE = 10_000
/** So old (ms) a position may be at first. */
const FRESH = 60_000
/** What each open page has heard last. A new page begins with that: a phone at rest tells it nothing new. */
const heard = new Map<object, { position: Position; at: number }>()
/** So old (ms) a position may be from which help is called, and so long the receiver may take for a new one. */
const PRESENT = 10_000
const SEARCH = 5000
/** Within so many metres of where it was looked up, an address still holds. */
const NEAR = 100

/** Where the phone is, for as long as the page is open. */
export interface OwnPlace {
  point?: Point
  /** The same with its accuracy, height and time. */
  position?: Position
  /** "Quenlo市鹭洲区鸢江南路128号", where that is asked for: that of `point`, once it has come. */
  address: string
  /** The phone doesn't say. */
  isHidden: boolean
  /** For a request: where the phone is. A phone at rest tells it once; as long as it hasn't, this waits a while. */
  now(patience?: number): Promise<Point | undefined>
  /** The same for who needs help: a phone that was locked still says where it was before, so it is asked anew. */
  fresh(): Promise<Point | undefined>
  /** When the phone was last heard of (ms). */
  heardAt: number
}

/**
 * One watch of the position for a whole page: markers show `point`, and requests read `await own.now()`. It goes on under
 * other pages, unless it is needed `whileShown` only.
 */
export function useOwnPlace({ named = false, whileShown = false } = {}): OwnPlace {
  const waiting = new Set<() => void>()
  /** Where the phone is or was near by; without a name until the map has answered. */
  let street: { point: Point; name: string } | undefined

  const own: OwnPlace = shallowReactive({
    point: undefined,
    position: undefined,
    address: '',
    isHidden: false,
    async now(patience = PATIENCE) {
      if (!own.point && !own.isHidden) await heardWithin(patience)
      return own.point
    },
    heardAt: 0,
    async fresh() {
      if (own.isHidden || Date.now() - own.heardAt < PRESENT) return own.point
      // A phone at rest says nothing new to whoever has listened before.
      if (watched !== undefined) clearWatch(watched)
      listen(0)
      // Once the phone is locked its receiver rests, and so may this: what can be said is said now.
      const locked = new Promise(done => document.addEventListener('visibilitychange', done, { once: true }))
      await Promise.race([heardWithin(SEARCH), locked])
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
    heard.set(own, { position, at })
    const { latitude, longitude } = position.coords
    const point = { latitude, longitude }
    if (street && getDistance(point, street.point) >= NEAR) street = undefined
    Object.assign(own, { position, point, address: street?.name ?? '', isHidden: false, heardAt: at })
    answer()
    if (named && !street) void findStreet(point)
  }

  async function findStreet(point: Point) {
    const asked = (street = { point, name: '' })
    const address = await addressOf(point).catch(() => undefined)
    if (street !== asked) return
    if (!address) return void (street = undefined)
    const { city, district, street: road, streetNum } = address
    own.address = asked.name = [city, district, road, streetNum].join('')
  }

  let watched: number | undefined
  function listen(maximumAge: number) {
    watched = watchLocation(
      { highAccuracy: true, maximumAge },
      // A position that the phone knew before is older than the moment at which the phone tells it.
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
    const known = [...heard.values()].at(-1)
    listen(FRESH)
    if (known) found(known.position, known.at)
  }
  function stop() {
    if (watched !== undefined) clearWatch(watched)
    heard.delete(own)
    watched = undefined
  }
  start()
  onShow(() => {
    // Whoever was told that the phone hides its position may have allowed it meanwhile.
    if (own.isHidden) stop()
    own.isHidden = false
    start()
  })
  if (whileShown) onHide(stop)
  onUnmounted(stop)
  return own
}
