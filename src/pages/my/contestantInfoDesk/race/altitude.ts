import { postUnsigned } from '@/core/api/ai-service'
import { config } from '@/core/config'
import { getLocation } from '@/platform/location'
import { watchAltitude } from '@/platform/sensors'
import { useRepeat } from '@/ui/actions/repeat'
import { addElevationChange } from './figures'
import { useRace, type ElevationChange } from './race'
import { whileShown } from './shown'

/**
 * Measures altitude and climb while the calling page shows. The climb includes what other pages measured earlier in the
 * race.
 */
export function useRaceAltitude({
  lift,
  altitude,
}: {
  lift(lift: ElevationChange): void
  altitude(metres: number): void
}) {
  const race = useRace()
  whileShown(() => {
    const before = race.read('lift') ?? { up: 0, down: 0 }
    const heights: number[] = []
    return watchAltitude(relative => {
      heights.push(Math.round(relative))
      const now = addElevationChange(before, heights)
      race.write('lift', now)
      lift(now)
    })
  })

  useRepeat(
    async function getAltitude() {
      const { coords } = await getLocation({ highAccuracy: true })
      const place = { app_id: config.aiAppId, radius: '10', lng: coords.longitude, lat: coords.latitude }
      const { data } = await postUnsigned<{ altitude: number }>('altitude/getData', place)
      if (Number.isFinite(Number(data.altitude))) altitude(Number(data.altitude))
    },
    { every: 600, later: true },
  )
}
