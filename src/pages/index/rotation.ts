import { computed, ref, watch } from 'vue'
import { onHide, onShow } from '@/platform/pages'

/** Shows one item after the other while the page is visible. Each is shown for `every` ms. */
export function useRotation<Item>(items: () => Item[], every: number) {
  const turn = ref(0)
  const isShown = ref(false)
  onShow(() => (isShown.value = true))
  onHide(() => (isShown.value = false))
  watch(isShown, (shown, _, onCleanup) => {
    if (!shown) return
    const timer = setInterval(() => turn.value++, every)
    onCleanup(() => clearInterval(timer))
  })
  return computed<Item | undefined>(() => items()[turn.value % items().length])
}
