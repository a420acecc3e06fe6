import { watch, type Ref } from 'vue'
import { useRepeat } from '@/ui/actions/repeat'
import { nearestSpot, spotIndexToTell, type LatLng, type RaceSpot } from './course'
import { useRace } from './race'
import { chosenVoice } from './voice'

export interface SpotHandlers {
  /** Called at most once, with the spot whose weather is to be shown. */
  spot(spot: RaceSpot): void
  /** Reads a text aloud. If it returns false, the text is tried again. */
  voice(content: string): boolean | Promise<boolean>
}

interface SpotOptions {
  here: Readonly<Ref<LatLng | undefined>>
  /** How near (km) a spot must be for its weather to be shown. */
  weatherWithin: number
  /** Whether texts are still to be read aloud. */
  isNeeded(): boolean
  /** How far (km) the runner has come of the whole distance, and in which time. */
  way(): Record<'covered' | 'matchDist' | 'minutes', number>
}

/** Has texts read aloud when the runner comes to spots of the course, and finds the spot whose weather is shown. */
export function useSpots(heard: SpotHandlers, { here, weatherWithin, isNeeded, way }: SpotOptions) {
  const race = useRace()

  const stopWaiting = watch(
    here,
    place => {
      const known = race.read('spot')
      if (!place || !known) return
      queueMicrotask(() => stopWaiting())
      const spot = nearestSpot(place, known, weatherWithin)
      if (spot) heard.spot(spot)
    },
    { immediate: true },
  )

  useRepeat(
    async function openSeachReader() {
      if (!chosenVoice().switch || !here.value || !isNeeded()) return
      const spots = race.read('spot') ?? []
      const at = spotIndexToTell(here.value, spots, way())
      const content = spots[at]?.content
      if (content && (await heard.voice(content))) race.write('spot', spots.slice(at + 1))
    },
    { every: 5 },
  )
}
