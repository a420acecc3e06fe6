import { shallowRef } from 'vue'
import { toast } from '@/platform/dialogs'
import { heartMeters } from '@/platform/health'
import { sys } from '@/platform/system'
import { useRepeat } from '@/ui/actions/repeat'

/** The runner's heart rate, where the phone knows it. */
export function useHeart(measured: (heartRate: number) => void) {
  const meter = heartMeters[sys().brand]
  const heartState = shallowRef(false)
  let isAuthorised = false

  const reading = useRepeat(
    async function getHeartData() {
      const heart = isAuthorised ? await meter?.heart() : undefined
      if (heart === undefined) return
      heartState.value = heart > -1
      measured(heart)
    },
    { every: 5 },
  )

  async function authSdk() {
    if (!meter) return toast('当前机型暂不支持心率获取')
    isAuthorised = (await meter.authSdk()).code === 1
    if (isAuthorised) void reading.now()
    else toast('授权失败，请确认是否下载华为运动并登录华为账号')
  }
  void authSdk()

  return { heartState, authSdk }
}
