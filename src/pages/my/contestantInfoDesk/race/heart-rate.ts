import { shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { heartMeters } from '@/platform/health'
import { sys } from '@/platform/system'
import { useRepeat } from '@/ui/actions/repeat'

/**
 * Reads the runner's heart rate, if the phone can provide it. Permission is only requested after a tap, as the dialog
 * would cover the race.
 */
export function useHeartRate(measured: (heartRate: number) => void) {
  const meter = heartMeters[sys().brand]
  const heartState = shallowRef(false)

  const reading = useRepeat(
    async function getHeartData() {
      const heart = await meter?.heart()
      if (heart === undefined) return
      heartState.value = heart > -1
      measured(heart)
    },
    { every: 5 },
  )

  async function authSdk() {
    if (!meter) return toast('当前机型暂不支持心率获取')
    if ((await meter.authSdk()).code === 1) void reading.now()
    else toast(`授权失败，${meter.hint}`)
  }

  return { heartState, authSdk }
}
