import { computed, onScopeDispose, ref, shallowRef } from 'vue'
import { areSampleSteps, isSampleRunner } from '@/core/places/sample-runner'
import { signedIn } from '@/core/session/session'
import { isLocationRefused } from '@/platform/location'
import { motion } from '@/platform/sensors'
import { useNow } from '@/ui/page/clock'

/** Strength of the signal in bars, from the accuracy of a position in metres. */
export const signalBars = (accuracy: number | undefined) =>
  accuracy === undefined || accuracy >= 300 ? 1 : accuracy > 100 ? 2 : 3

/** Without a position for this long, the signal has no bars. */
const NO_SIGNAL_MS = 20_000

/**
 * A hint for runners whose distance is computed from their steps. Empty unless the steps can't be counted, or are those
 * of a sample runner.
 */
export const stepsHint = () =>
  motion.isRefused ? '没有运动权限，无法计步' : areSampleSteps.value ? '示例跑者，不是你的步数' : ''

/**
 * The strength of the GPS signal, and a hint for the runner if positions are missing or can't be sent. Positions with an
 * error of more than `maxErrorM` metres are not recorded.
 */
export function useSignal(weak: () => void, { barsFor = signalBars, maxErrorM = Infinity } = {}) {
  const now = useNow()
  const latest = shallowRef({ level: 0, at: Infinity, isLeftOut: false })
  const isOnline = ref(navigator.onLine)

  const follow = () => (isOnline.value = navigator.onLine)
  addEventListener('online', follow)
  addEventListener('offline', follow)
  onScopeDispose(() => {
    removeEventListener('online', follow)
    removeEventListener('offline', follow)
  })

  return {
    level: computed(() => (now.value - latest.value.at < NO_SIGNAL_MS ? latest.value.level : 0)),
    hint: computed(() => {
      if (isSampleRunner.value) return '示例跑者，不是你的位置'
      if (isLocationRefused.value) return '没有定位权限，无法记录距离'
      if (latest.value.isLeftOut) return '定位不准确，暂时不记录距离'
      if (!isOnline.value) return '没有网络，路线先存在手机里'
      // This is only a hint: nobody should have to interrupt a run to sign in.
      if (!signedIn()) return '现在没有登录，登录后会补上'
      return ''
    }),
    hear(accuracy: number | undefined) {
      latest.value = { level: barsFor(accuracy), at: Date.now(), isLeftOut: Number(accuracy) > maxErrorM }
      if (accuracy === undefined) weak()
    },
    /** Call this for a pause: the signal then stays the same, though no positions arrive. */
    rest() {
      latest.value = { ...latest.value, at: Infinity }
    },
  }
}
