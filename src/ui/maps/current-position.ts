import { shallowReactive } from 'vue'
import { getLocation, LocationFailure, type Address } from '@/platform/location'

/** How long a list waits for the phone's position. */
const MAX_WAIT_MS = 4000

/** A position in GCJ-02; empty until it is known. */
export interface PositionFields {
  lng: number | ''
  lat: number | ''
}

export interface CurrentPosition extends PositionFields {
  address?: Address
  /** Why the phone has reported no position. */
  failure?: LocationFailure
  /** Lists no longer wait for the position, but it may still arrive. */
  isSlow: boolean
  /** Grows if the phone's position arrives only after lists were loaded without it: they then load again. */
  late: number
  /**
   * Returns the position for a request. Waits a few seconds for it, and returns an empty one if it is still unknown.
   */
  place(): Promise<PositionFields>
}

/**
 * The user's position, for lists that show distances:
 *
 *     const here = useCurrentPosition()
 *     const routes = usePagedList((page, place) => v1.SportsLine({ page, ...place }), { here })
 *
 * With `geocode`, lists also wait for the address.
 */
export function useCurrentPosition({ geocode = false } = {}) {
  const here: CurrentPosition = shallowReactive({
    lng: '',
    lat: '',
    isSlow: false,
    late: 0,
    async place() {
      await settled
      return { lng: here.lng, lat: here.lat }
    },
  })
  const found = getLocation({ geocode }).then(
    ({ coords, address }) => {
      if (here.isSlow) here.late++
      Object.assign(here, { lng: coords.longitude, lat: coords.latitude, address, isSlow: false })
    },
    (failure: LocationFailure) => void Object.assign(here, { failure, isSlow: false }),
  )
  const timeout = new Promise<void>(done =>
    setTimeout(() => {
      here.isSlow = here.lng === '' && !here.failure
      done()
    }, MAX_WAIT_MS),
  )
  const settled = Promise.race([found, timeout])
  return here
}

/** Removes the distance from rows that were requested without a position: the servers then say 0 m for all of them. */
export const withoutUnknownDistance =
  ({ lng }: { lng?: string | number }) =>
  <Row extends { distance?: string | number }>(row: Row): Row =>
    lng ? row : { ...row, distance: undefined }
