import { isReactive } from 'vue'
import { useDraft, usePage } from '@/platform/pages'
import type { ElevationChange } from './race'
import type { RaceWeather } from './weather'

interface OverMap {
  /** Id of the spot whose weather is shown. */
  spot?: number | string
  weather?: RaceWeather
  lift?: ElevationChange
  altitude: number
}

/**
 * State that a map of the race shares with the sub-window over it. The first of the two to call this creates the state.
 */
export function useOverMap(): OverMap {
  const { kept } = usePage()
  return isReactive(kept.overMap) ? (kept.overMap as OverMap) : useDraft<OverMap>({ altitude: 0 }, 'overMap')
}
