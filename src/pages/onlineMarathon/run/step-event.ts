import { computed, ref, shallowRef } from 'vue'
import { addon } from '@/core/api/addon'
import { inBackground } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import { v1 } from '@/core/api/v1'
import { HttpFailure, tryLater } from '@/platform/http'
import { getLocation } from '@/platform/location'
import { onUnload } from '@/platform/pages'
import { hasFinished } from './runner-entry'

interface Group {
  title: string
  km: number
}

/**
 * The event of a run that is measured by steps, and the weather there. Both are unknown until `load` is called. `heard`
 * is then told whether the runner had finished the event before.
 */
export function useStepEvent(matchId: string, title: string | undefined, heard: (hasFinished: boolean) => void) {
  const match = shallowRef({ title: title ?? '', group: undefined as Group | undefined })
  const weather = ref<{ temp: number; aqi_value: number; icon: number }>()
  const accuracy = ref<number>()
  let isOpen = true
  onUnload(() => (isOpen = false))

  /** Retries while offline: the event's distance is needed to warn a runner who ends too early. */
  async function askForMatch() {
    try {
      const { match: about, order } = parseRecord(await addon.getOutuser({ match_id: matchId }), {
        match: { title: '' },
        order: { group: { title: '', km: 0 } },
      })
      const isFinished = await hasFinished(matchId)
      match.value = { title: about.title, group: order.group }
      heard(isFinished)
    } catch (error) {
      if (!(error instanceof HttpFailure)) throw error
      if (isOpen) tryLater(askForMatch)
    }
  }

  async function lookAtWeather() {
    const { coords } = await getLocation({ highAccuracy: true })
    accuracy.value = coords.accuracy
    const { longitude: lng, latitude: lat } = coords
    weather.value = parseRecord(await v1.getWeatherNow({ lng, lat, reset: 0 }), { temp: 0, aqi_value: 0, icon: 0 })
  }

  return {
    match,
    weather,
    accuracy,
    /** Kilometres to run; 0 until they are known. */
    alldistance: computed(() => Number(match.value.group?.km) || 0),
    load() {
      void askForMatch()
      void inBackground(lookAtWeather).catch(() => {})
    },
  }
}
