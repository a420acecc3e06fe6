import { shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import { parseRecord } from '@/core/api/records'
import { useRepeat } from '@/ui/actions/repeat'

export interface RaceWeather {
  /** The present weather, as a code of the national weather service. */
  icon: number | string
  /** In degrees Celsius. */
  temp: number | string
  /** Air quality in words, such as "优". */
  aqi_text: string
}

/** The weather at a spot of the course, renewed every ten minutes. */
export function useRaceWeather() {
  const weather = shallowRef<RaceWeather>()
  let spot_id: number | string | undefined
  const asking = useRepeat(
    async () => {
      if (spot_id === undefined) return
      weather.value = parseRecord(await addon.getMatchWeather({ spot_id }), { icon: 0, temp: '', aqi_text: '' })
    },
    { every: 600 },
  )
  return {
    weather,
    at(id: number | string) {
      spot_id = id
      void asking.now()
    },
  }
}
