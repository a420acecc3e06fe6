import { addon } from '@/core/api/addon'
import { ask, lay, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { usePage } from '@/platform/pages'
import { once } from '@/ui/actions/guards'
import RaceQuestion from '../parts/RaceQuestion.vue'
import { whereToHelp } from './here'
import { race } from './race'

const agrees = async (title: string, lines: string[]) => !!(await lay<boolean>(RaceQuestion, { title, lines }))

/** Nobody leaves a race with one tap. */
export const wantsToQuit = async () =>
  (await agrees('退赛确认', ['确定放弃本场比赛？', '退赛后将不会有成绩和比赛证书', '报名费用亦不退还'])) &&
  (await agrees('退赛确认', ['确定放弃本场比赛？', '退赛后本场比赛无成绩！', '且无法恢复本场比赛资格！']))

export const wantsHelp = (first = '确认发送SOS请求？') =>
  agrees('SOS确认', [first, '发送SOS请求后，将会就近安排医疗救援'])

/** Says so to whoever has left this race. */
export function hasQuit() {
  const isQuit = !!race.read('isQuit')
  if (isQuit) toast('您已退赛')
  return isQuit
}

/** After so many ms a call that found no network is sent again. */
const AGAIN = 5000

/** What the servers are asked for on the way. */
export function useHelp() {
  const { replace } = usePage()

  return {
    quit: once(async () => {
      const { player_id, match_id } = race.read('gameData') ?? {}
      await addon.matchQuit({ player_id, match_id })
      race.write('isQuit', true)
      toast('退赛成功')
      replace('/pages/my/contestantInfoDesk/playerService')
    }),

    sos: once(async () => {
      const place = await whereToHelp()
      if (!place) {
        const content = '手机没有找到你的位置，求助没有发出。请打开定位后再试，或者就近找工作人员。'
        return void ask({ title: 'SOS没有发出', content, showCancel: false, confirmText: '知道了' })
      }
      const { match_id } = race.read('gameData') ?? {}
      for (;;)
        try {
          await addon.SOS({ match_id, ...place })
          return toast('sos请求已发送')
        } catch (error) {
          if (!(error instanceof HttpFailure)) throw error
          toast('没有网络，SOS还没有发出，正在重试', { duration: AGAIN })
          await new Promise(go => setTimeout(go, AGAIN))
        }
    }),
  }
}
