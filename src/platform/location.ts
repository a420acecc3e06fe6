import { readonly, ref } from 'vue'
import { request } from './http'

export interface Position {
  /** In GCJ-02, as the city's maps are. */
  coords: {
    latitude: number
    longitude: number
    /** In metres. */
    accuracy: number
    altitude?: number
    /** In metres a second. */
    speed?: number
    heading?: number
  }
  timestamp: number
  /** The address in one line. */
  addresses?: string
  address?: Address
}

export interface Address {
  province: string
  city: string
  district: string
  street: string
  streetNum: string
  /** The map provider's number for the city. */
  citycode: string
  /** Of a place that people know by name. */
  name?: string
}

export class LocationFailure extends Error {
  /** 1: refused, 2: no position to be had, 3: it took too long. */
  constructor(readonly code: 1 | 2 | 3) {
    super(`No position (${code})`)
  }
}

interface WatchOptions {
  highAccuracy?: boolean
  /** How old a position may be, in ms. */
  maximumAge?: number
  /** Also look up the address. */
  geocode?: boolean
  /** Somebody calls for help: they want to be found, whatever they have turned off. */
  forHelp?: boolean
}

/** Where positions come from. */
export interface PositionSource {
  /** Answers how to stop. */
  watch(
    options: WatchOptions,
    found: (position: Position) => void,
    failed: (failure: LocationFailure) => void,
  ): () => void
  permission(): Promise<PermissionState>
}

const refused = ref(false)
/** The phone keeps its place to itself. Safari often answers "prompt" after a refusal: the refusal itself tells. */
export const isLocationRefused = readonly(refused)

export const phonePositions: PositionSource = {
  watch({ highAccuracy = false, maximumAge = 0 }, found, failed) {
    if (!navigator.geolocation) {
      failed(new LocationFailure(2))
      return () => {}
    }
    const id = navigator.geolocation.watchPosition(
      async place => {
        refused.value = false
        // What the map's grid is made with may not have come yet.
        const position = await inGcj02(place).catch(() => undefined)
        if (position) found(position)
        else failed(new LocationFailure(2))
      },
      ({ code }) => {
        if (code === 1) refused.value = true
        failed(new LocationFailure(code as LocationFailure['code']))
      },
      { enableHighAccuracy: highAccuracy, maximumAge, timeout: 20_000 },
    )
    return () => navigator.geolocation.clearWatch(id)
  },
  async permission() {
    const status = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined)
    if (status?.state === 'granted') refused.value = false
    return refused.value ? 'denied' : (status?.state ?? 'prompt')
  },
}

let source = phonePositions

/** Lets a sample take the phone's place, for a desk without a sky above it. Whoever uses it shows that it is one. */
export function usePositionSource(other: PositionSource) {
  source = other
}

/** The app's own switch, for whoever doesn't want it to know where they are. */
export let positionSwitch = { isOn: () => true, turnOn: () => {} }
export const usePositionSwitch = (given: typeof positionSwitch) => void (positionSwitch = given)

export const locationPermission = async () => (positionSwitch.isOn() ? source.permission() : 'denied')

const watchSource: PositionSource['watch'] = (options, found, failed) => {
  const isOn = () => options.forHelp || positionSwitch.isOn()
  if (isOn()) return source.watch(options, position => isOn() && found(position), failed)
  failed(new LocationFailure(1))
  return () => {}
}

/** So old (ms) may a position be that need not be exact: while a map follows it, a phone at rest tells no new one. */
const FRESH = 60_000

export function getLocation(options: Omit<WatchOptions, 'maximumAge'> = {}) {
  const { highAccuracy, forHelp } = options
  return new Promise<Position>((resolve, reject) => {
    const stop = watchSource(
      { highAccuracy, forHelp, maximumAge: highAccuracy ? 0 : FRESH },
      async position => {
        queueMicrotask(() => stop())
        resolve(options.geocode ? await withAddress(position) : position)
      },
      failure => {
        queueMicrotask(() => stop())
        reject(failure)
      },
    )
  })
}

const watches = new Map<number, () => void>()
let lastWatch = 0

/** Reports every position until the watch is cleared. One that can't be had is passed over, unless somebody asks why. */
export function watchLocation(
  options: WatchOptions,
  found: (position: Position) => void,
  failed: (failure: LocationFailure) => void = () => {},
) {
  const id = ++lastWatch
  const report = async (position: Position) => {
    const complete = options.geocode ? await withAddress(position) : position
    if (watches.has(id)) found(complete)
  }
  watches.set(id, () => {})
  watches.set(id, watchSource(options, report, failed))
  return id
}

export function clearWatch(id: number) {
  watches.get(id)?.()
  watches.delete(id)
}

/** Kept, because even a loaded file takes its time whenever it is asked for. */
let gcoord: typeof import('gcoord').default | undefined

/** From here on positions are found without a network, too. */
export async function preparePositions() {
  gcoord ??= (await import('gcoord')).default
  return gcoord
}

async function inGcj02({ coords, timestamp }: GeolocationPosition): Promise<Position> {
  const { transform, WGS84, GCJ02 } = gcoord ?? (await preparePositions())
  const [longitude, latitude] = transform([coords.longitude, coords.latitude], WGS84, GCJ02)
  const { accuracy, altitude, speed, heading } = coords
  return {
    coords: {
      latitude,
      longitude,
      accuracy,
      altitude: altitude ?? undefined,
      speed: speed ?? undefined,
      heading: heading ?? undefined,
    },
    timestamp,
  }
}

const env: Record<string, string | undefined> = import.meta.env

/** How the map provider names a place. What it doesn't know is an empty list there. */
interface Regeo {
  regeocode?: {
    addressComponent?: Partial<Record<'province' | 'city' | 'citycode' | 'district' | 'township', unknown>> & {
      streetNumber?: { street?: unknown; number?: unknown }
      building?: { name?: unknown }
    }
  }
}
const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** What the map calls a place, or nothing. */
export async function addressOf({
  longitude,
  latitude,
}: Pick<Position['coords'], 'longitude' | 'latitude'>): Promise<Address | undefined> {
  const { data } = await request<Regeo | null>({
    url: env.VITE_REGEO_URL || '/map/regeo',
    data: { key: env.VITE_MAP_KEY || undefined, location: `${longitude.toFixed(6)},${latitude.toFixed(6)}` },
  })
  const place = data?.regeocode?.addressComponent
  const province = textOf(place?.province)
  if (!place || !province) return undefined
  return {
    province,
    // A city that is a province of its own has none below it.
    city: textOf(place.city) || province,
    district: textOf(place.district),
    street: textOf(place.streetNumber?.street) || textOf(place.township),
    streetNum: textOf(place.streetNumber?.number),
    citycode: textOf(place.citycode),
    name: textOf(place.building?.name) || undefined,
  }
}

export const lineOf = ({ province, city, district, street, streetNum }: Address) =>
  [province, city === province ? '' : city, district, street, streetNum].join('')

/** A position without its address is still a position. */
async function withAddress(position: Position): Promise<Position> {
  const address = await addressOf(position.coords).catch(() => undefined)
  if (!address) return position
  return { ...position, address, addresses: lineOf(address) }
}
