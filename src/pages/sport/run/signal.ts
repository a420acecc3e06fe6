import { computed, onScopeDispose, ref } from 'vue'
import { isSampleRunner } from '@/core/sample-runner'
import { locationPermission } from '@/platform/location'

/** Bars for how many metres a position may be off. */
export const levelOf = (accuracy: number | undefined) =>
  accuracy === undefined || accuracy >= 300 ? 1 : accuracy > 100 ? 2 : 3

/** So long without a position, and there is no signal. */
const SILENCE = 20_000

/** How well positions come in, and what a runner should know when they don't. */
export function useSignal(weak: () => void) {
  const level = ref(0)
  const isOnline = ref(navigator.onLine)
  const isRefused = ref(false)
  let timer: ReturnType<typeof setTimeout> | undefined

  const follow = () => (isOnline.value = navigator.onLine)
  addEventListener('online', follow)
  addEventListener('offline', follow)
  const rest = () => clearTimeout(timer)
  onScopeDispose(() => {
    rest()
    removeEventListener('online', follow)
    removeEventListener('offline', follow)
  })

  return {
    level,
    hint: computed(() => {
      if (isSampleRunner.value) return '示例跑者，不是你的位置'
      if (isRefused.value) return '没有定位权限，无法记录距离'
      if (!isOnline.value) return '没有网络，路线先存在手机里'
      return ''
    }),
    hear(accuracy: number | undefined) {
      level.value = levelOf(accuracy)
      if (accuracy === undefined) weak()
      rest()
      timer = setTimeout(() => (level.value = 0), SILENCE)
    },
    /** No positions are expected for now. */
    rest,
    async check() {
      isRefused.value = (await locationPermission()) === 'denied'
    },
  }
}
