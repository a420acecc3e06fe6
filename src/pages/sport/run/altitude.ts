import { UNKNOWN } from '@/core/values/decimal'
import { locationWatch } from '@/core/places/location-watch'
import { onUnload } from '@/platform/pages'
import { watchAltitude } from '@/platform/sensors'
import type { Point } from '@/ui/maps/geometry'
import type { Run } from './run'

/** Follows the altitude for as long as the page is open. */
export function useAltitude(run: Run) {
  const { altitude } = run
  let askedAt = -Infinity
  // Forget the latest reading from before a reload, as the phone's readings begin at 0 again.
  altitude.last = 0
  onUnload(watchAltitude(relative => addAltitudeReading(altitude, relative, run.paused)))

  /**
   * Loads the altitude of the start if it is still unknown, at most once a minute. Climb and descent are added to it.
   */
  return async (start: Point) => {
    if (altitude.base || performance.now() - askedAt < 60_000) return
    askedAt = performance.now()
    altitude.base = await locationWatch.getHighly(start)
  }
}

/** Adds a reading: a height above the start, in metres. */
export function addAltitudeReading(altitude: Run['altitude'], relative: number, isPaused = false) {
  const reading = Math.round(relative)
  const rise = (altitude.readings && reading - altitude.last) || 0
  // Height gained in a pause changes the altitude, but isn't part of the run.
  if (isPaused) altitude.base &&= altitude.base + rise
  else if (rise > 0) altitude.climb += rise
  else altitude.descent -= rise
  altitude.last = reading
  altitude.readings++
}

/** Altitude, climb and descent as texts. The latter two stay 0 until the third reading, as sensors tremble at first. */
export function altitudeTexts({ base, readings, climb, descent }: Run['altitude']) {
  if (!readings && !base) return [UNKNOWN, '0.00', '0.00']
  const [up, down] = readings > 2 ? [climb, descent] : [0, 0]
  return [base + up - down, up, down].map(height => String(Math.round(height)))
}
