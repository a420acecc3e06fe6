import { addon } from '@/core/api/addon'
import { sendReport } from '@/core/field-reports'
import { ask, lay, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { once } from '@/ui/actions/guards'
import RaceQuestion from '../parts/RaceQuestion.vue'
import type { useRunner } from './here'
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

/** What the servers are asked for on the way. */
export function useHelp({ whereToHelp }: Pick<ReturnType<typeof useRunner>, 'whereToHelp'>) {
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
      toast('正在发送SOS请求', { duration: 30_000 })
      const place = await whereToHelp()
      if (!place) return tellUnsent('手机没有找到你的位置，求助没有发出。请打开定位后再试，或者就近找工作人员。')
      const { match_id = '' } = race.read('gameData') ?? {}
      const words = await sendReport('sos', { match_id, ...place })
      if (words === undefined) return tellUnsent('现在没有网络，有网络时会自动发送。请先就近找工作人员。')
      toast('sos请求已发送')
    }),
  }
}

/** Nobody may wait for help that does not come: this stays until it is read. */
function tellUnsent(content: string) {
  const title = 'SOS还没有发出'
  toast(title)
  void ask({ title, content, showCancel: false, confirmText: '知道了' })
}
