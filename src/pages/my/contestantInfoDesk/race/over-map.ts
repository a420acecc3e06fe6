import { isReactive } from 'vue'
import { useDraft, usePage } from '@/platform/pages'
import type { Lift } from './race'
import type { RaceWeather } from './weather'

interface OverMap {
  /** Whose weather is the runner's. */
  spot?: number | string
  weather?: RaceWeather
  lift?: Lift
  altitude: number
}

/** What a map of the race and the sub-window over it tell each other, whichever of them stands first. */
export function useOverMap(): OverMap {
  const { kept } = usePage()
  return isReactive(kept.overMap) ? (kept.overMap as OverMap) : useDraft<OverMap>({ altitude: 0 }, 'overMap')
}
