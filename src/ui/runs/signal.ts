import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { areSampleSteps, isSampleRunner } from '@/core/sample-runner'
import { signedIn } from '@/core/session'
import { isLocationRefused } from '@/platform/location'
import { motion } from '@/platform/sensors'
import { useNow } from '@/ui/page/clock'

/** Bars for how many metres a position may be off. */
export const levelOf = (accuracy: number | undefined) =>
  accuracy === undefined || accuracy >= 300 ? 1 : accuracy > 100 ? 2 : 3

/** So long without a position, and there is no signal. */
const SILENCE = 20_000

/** What somebody should know whose distance follows from their steps. */
export const stepsHint = () =>
  motion.isRefused ? '没有运动权限，无法计步' : areSampleSteps.value ? '示例跑者，不是你的步数' : ''

/** How well positions come in, and what a runner should know when they don't. */
export function useSignal(weak: () => void, barsFor = levelOf) {
  const now = useNow()
  const latest = shallowRef({ level: 0, at: Infinity })
  const isOnline = ref(navigator.onLine)

  const follow = () => (isOnline.value = navigator.onLine)
  addEventListener('online', follow)
  addEventListener('offline', follow)
  onScopeDispose(() => {
    removeEventListener('online', follow)
    removeEventListener('offline', follow)
  })

  return {
    level: computed(() => (now.value - latest.value.at < SILENCE ? latest.value.level : 0)),
    hint: computed(() => {
      if (isSampleRunner.value) return '示例跑者，不是你的位置'
      if (isLocationRefused.value) return '没有定位权限，无法记录距离'
      if (!isOnline.value) return '没有网络，路线先存在手机里'
      // Nobody is called away from a run to sign in.
      if (!signedIn()) return '现在没有登录，登录后会补上'
      return ''
    }),
    hear(accuracy: number | undefined) {
      latest.value = { level: barsFor(accuracy), at: Date.now() }
      if (accuracy === undefined) weak()
    },
    /** In a pause no positions are expected. */
    rest() {
      latest.value = { ...latest.value, at: Infinity }
    },
  }
}
