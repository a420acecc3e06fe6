import { shallowReactive } from 'vue'
import { getLocation, LocationFailure, type Address } from '@/platform/location'

/** For so long (ms) a list waits to hear where the phone is. */
const PATIENCE = 4000

/** In GCJ-02; empty as long as nobody knows. */
export interface Place {
  lng: number | ''
  lat: number | ''
}

export interface Here extends Place {
  address?: Address
  /** The phone doesn't say, and why. */
  failure?: LocationFailure
  /** Lists no longer wait, but it may still say so. */
  isSlow: boolean
  /** How often a position came after a list had stopped waiting for it. */
  late: number
  /** For a request: waits for the phone, though not for ever, and then answers empty. */
  place(): Promise<Place>
}

/**
 * Where the user is, for lists that say how far away things are:
 *
 *     const here = useHere()
 *     const routes = usePagedList((page, place) => v1.SportsLine({ page, ...place }), { here })
 */
export function useHere() {
  const here: Here = shallowReactive({
    lng: '',
    lat: '',
    isSlow: false,
    late: 0,
    async place() {
      await settled
      return { lng: here.lng, lat: here.lat }
    },
  })
  const found = getLocation({ geocode: true }).then(
    ({ coords, address }) => {
      if (here.isSlow) here.late++
      Object.assign(here, { lng: coords.longitude, lat: coords.latitude, address, isSlow: false })
    },
    (failure: LocationFailure) => void Object.assign(here, { failure, isSlow: false }),
  )
  const patience = new Promise<void>(done =>
    setTimeout(() => {
      here.isSlow = here.lng === '' && !here.failure
      done()
    }, PATIENCE),
  )
  const settled = Promise.race([found, patience])
  return here
}

/** Looked for from nowhere, everything is 0 m away: such a distance is none. */
export const measuredFrom =
  ({ lng }: { lng?: string | number }) =>
  <Row extends { distance?: string | number }>(row: Row): Row =>
    lng ? row : { ...row, distance: undefined }
