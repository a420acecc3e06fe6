import { onUnmounted, ref } from 'vue'
import { parseReply } from '@/core/api/client'
import { endpointConfig } from '@/core/config'
import { inBackground } from '@/core/api/failures'
import { parseRecord } from '@/core/api/records'
import type { Weather } from '@/core/places/weather'
import { request } from '@/platform/http'
import { getLocation, type Position } from '@/platform/location'

/** The weather and the phone's position, for a user who is about to go out. */
export function useLocalWeather() {
  const weather = ref<Weather>()
  const here = ref<Position['coords']>()

  /** Updates the position. If the phone can't find it, the latest one stays. */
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
      weather.value = parseRecord(parseReply(response, 'any').data, { weather: '', temp: '' })
    })
  }

  const lookAgain = () => {
    if (!weather.value) void look()
  }
  addEventListener('online', lookAgain)
  onUnmounted(() => removeEventListener('online', lookAgain))

  return { weather, here, locate, look }
}
