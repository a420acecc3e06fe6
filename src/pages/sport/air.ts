import { onUnmounted, ref } from 'vue'
import { read } from '@/core/api/client'
import { endpointConfig } from '@/core/config'
import { inBackground } from '@/core/failures'
import { take } from '@/core/records'
import type { Weather } from '@/core/weather'
import { request } from '@/platform/http'
import { getLocation, type Position } from '@/platform/location'

/** What awaits somebody who is about to go out: the weather, and how well the phone is located. */
export function useAir() {
  const weather = ref<Weather>()
  const here = ref<Position['coords']>()

  /** A phone that doesn't know leaves its latest position. */
  async function locate(highAccuracy = false) {
    here.value = await getLocation({ highAccuracy }).then(
      ({ coords }) => coords,
      () => here.value,
    )
  }

  async function look(highAccuracy = false) {
    if (!here.value) await locate(highAccuracy)
    if (!here.value) return
    const { latitude: lat, longitude: lng } = here.value
    await inBackground(async () => {
      const response = await request({
        url: endpointConfig.app_url + '/addons/running/Index/getWeather',
        method: 'POST',
        header: { 'content-type': 'application/x-www-form-urlencoded' },
        data: { lat, lng },
      })
      weather.value = take(read(response, 'any').data, { weather: '', temp: '' })
    })
  }

  const lookAgain = () => {
    if (!weather.value) void look()
  }
  addEventListener('online', lookAgain)
  onUnmounted(() => removeEventListener('online', lookAgain))

  return { weather, here, locate, look }
}
