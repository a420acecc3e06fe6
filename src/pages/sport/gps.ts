import { computed, ref } from 'vue'
import { clearWatch, watchLocation, type Position } from '@/platform/location'
import { onUnload } from '@/platform/pages'

/** `sport.vue`, `foot` and the marathon light more dots the farther off a position may be, in metres. */
export const dotsFor = (accuracy = 0) => (accuracy >= 120 ? 3 : accuracy >= 80 ? 2 : 1)

/** Follows the phone while the calling page wants it, until it closes. */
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
