import { readonly, ref } from 'vue'
import { request } from './http'

export interface Position {
  /** In GCJ-02, the coordinate system of the city's maps. */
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

/**
 * In metres. A run leaves out positions with a larger error: without GPS, a phone takes the place of a mast for its own,
 * streets away.
 */
export const MAX_ERROR_M = 300

export interface Address {
  province: string
  city: string
  district: string
  street: string
  streetNum: string
  /** The map provider's number for the city. */
  citycode: string
  /** Name of the building, if it has one. */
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
  /** For a call for help: locates the user even if they have turned off positions in the app. */
  forHelp?: boolean
}

/** Where positions come from: the phone, or samples for work at a desk. */
export interface PositionSource {
  /** Returns the function that ends the watch. */
  watch(
    options: WatchOptions,
    found: (position: Position) => void,
    failed: (failure: LocationFailure) => void,
  ): () => void
  permission(): Promise<PermissionState>
}

const isRefused = ref(false)
/** Whether the user has denied the position. Remembered here, as Safari often says "prompt" after a refusal. */
export const isLocationRefused = readonly(isRefused)

export const phonePositions: PositionSource = {
  watch({ highAccuracy = false, maximumAge = 0 }, found, failed) {
    if (!navigator.geolocation) {
      failed(new LocationFailure(2))
      return () => {}
    }
    const id = navigator.geolocation.watchPosition(
      async place => {
        isRefused.value = false
        // If the library that converts positions can't be loaded, reports that there is no position.
        const position = await inGcj02(place).catch(() => undefined)
        if (position) found(position)
        else failed(new LocationFailure(2))
      },
      ({ code }) => {
        if (code === 1) isRefused.value = true
        failed(new LocationFailure(code as LocationFailure['code']))
      },
      { enableHighAccuracy: highAccuracy, maximumAge, timeout: 20_000 },
    )
    return () => navigator.geolocation.clearWatch(id)
  },
  async permission() {
    const status = await navigator.permissions?.query({ name: 'geolocation' }).catch(() => undefined)
    if (status?.state === 'granted') isRefused.value = false
    return isRefused.value ? 'denied' : (status?.state ?? 'prompt')
  },
}

let source = phonePositions

/** Replaces the phone's positions by samples, for work at a desk. The caller must show that they are samples. */
export function setPositionSource(other: PositionSource) {
  source = other
}

/** The switch in the app's settings with which users turn off positions. */
export let positionSwitch = { isOn: () => true, turnOn: () => {} }
export const setPositionSwitch = (given: typeof positionSwitch) => void (positionSwitch = given)

export const locationPermission = async () => (positionSwitch.isOn() ? source.permission() : 'denied')

const watchSource: PositionSource['watch'] = (options, found, failed) => {
  const isOn = () => options.forHelp || positionSwitch.isOn()
  if (isOn()) return source.watch(options, position => isOn() && found(position), failed)
  failed(new LocationFailure(1))
  return () => {}
}

/**
 * How old a position may be if it need not be exact. A newer one might never come: while a map watches positions, a
 * phone at rest reports none.
 */
const MAX_AGE_MS = 60_000

export function getLocation(options: Omit<WatchOptions, 'maximumAge'> = {}) {
  const { highAccuracy, forHelp } = options
  return new Promise<Position>((resolve, reject) => {
    const stop = watchSource(
      { highAccuracy, forHelp, maximumAge: highAccuracy ? 0 : MAX_AGE_MS },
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

/** Reports every position until the watch is cleared. Without `failed`, failures are ignored. */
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

/**
 * The library that converts positions. It is stored here, as `import()` takes time even for a file that is loaded
 * already.
 */
let gcoord: typeof import('gcoord').default | undefined

/** Loads the library that converts positions, so that positions are also found offline. */
export async function loadCoordinateConverter() {
  gcoord ??= (await import('gcoord')).default
  return gcoord
}

async function inGcj02({ coords, timestamp }: GeolocationPosition): Promise<Position> {
  const { transform, WGS84, GCJ02 } = gcoord ?? (await loadCoordinateConverter())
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

/** The map provider's reply. Fields that it doesn't know are empty lists. */
interface Regeo {
  regeocode?: {
    addressComponent?: Partial<Record<'province' | 'city' | 'citycode' | 'district' | 'township', unknown>> & {
      streetNumber?: { street?: unknown; number?: unknown }
      building?: { name?: unknown }
    }
  }
}
const textOf = (value: unknown) => (typeof value === 'string' ? value : '')

/** Looks up the address of a position; undefined if the map provider knows none. */
export async function fetchAddressAt({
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
    // For a city that is a province itself, such as Shanghai, `city` is empty.
    city: textOf(place.city) || province,
    district: textOf(place.district),
    street: textOf(place.streetNumber?.street) || textOf(place.township),
    streetNum: textOf(place.streetNumber?.number),
    citycode: textOf(place.citycode),
    name: textOf(place.building?.name) || undefined,
  }
}

export const addressText = ({ province, city, district, street, streetNum }: Address) =>
  [province, city === province ? '' : city, district, street, streetNum].join('')

/** Adds the address to a position, if it can be looked up. */
async function withAddress(position: Position): Promise<Position> {
  const address = await fetchAddressAt(position.coords).catch(() => undefined)
  if (!address) return position
  return { ...position, address, addresses: addressText(address) }
}
