import { computed, ref } from 'vue'
import { clearWatch, watchLocation, type Position } from '@/platform/location'
import { onUnload } from '@/platform/pages'

/**
 * Number of GPS dots for an accuracy in metres. In `sport.vue`, `foot` and the marathon, more dots mean a worse
 * position; on all other pages, a better one.
 */
export const dotsFor = (accuracy = 0) => (accuracy >= 120 ? 3 : accuracy >= 80 ? 2 : 1)

/** Watches the phone's position from `start` to `stop`, at the latest until the page closes. */
export function useGps(found?: (position: Position) => void) {
  const accuracy = ref<number>()
  let watch: number | undefined

  function stop() {
    if (watch !== undefined) clearWatch(watch)
    watch = undefined
  }
  onUnload(stop)

  return {
    level: computed(() => dotsFor(accuracy.value)),
    start() {
      watch ??= watchLocation({ highAccuracy: true }, position => {
        accuracy.value = position.coords.accuracy
        found?.(position)
      })
    },
    stop,
  }
}
