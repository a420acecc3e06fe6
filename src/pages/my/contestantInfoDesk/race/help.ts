import { reactive, watch } from 'vue'
import { addon } from '@/core/api/addon'
import { SignInNeeded } from '@/core/failures'
import { arrivedReport, sendReport } from '@/core/field-reports'
import { ask, lay, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { once } from '@/ui/actions/guards'
import RaceQuestion from '../parts/RaceQuestion.vue'
import type { useRunner } from './here'
import { useRace } from './race'

/** So long (ms) somebody waits for help to be called before they are told that it wasn't. */
const PATIENCE = 12_000

const agrees = async (title: string, lines: string[]) => !!(await lay<boolean>(RaceQuestion, { title, lines }))

/** Nobody leaves a race with one tap. */
export const wantsToQuit = async () =>
  (await agrees('退赛确认', ['确定放弃本场比赛？', '退赛后将不会有成绩和比赛证书', '报名费用亦不退还'])) &&
  (await agrees('退赛确认', ['确定放弃本场比赛？', '退赛后本场比赛无成绩！', '且无法恢复本场比赛资格！']))

export const wantsHelp = (first = '确认发送SOS请求？') =>
  agrees('SOS确认', [first, '发送SOS请求后，将会就近安排医疗救援'])

/** Says so to whoever has left this race. */
export function useQuit() {
  const race = useRace()
  return () => {
    if (race.hasLeft()) toast('您已退赛')
    return race.hasLeft()
  }
}

/** What the servers are asked for on the way. */
export function useHelp({ whereToHelp }: Pick<ReturnType<typeof useRunner>, 'whereToHelp'>) {
  const { replace } = usePage()
  const race = useRace()
  const { match_id, player_id } = race.data

  return {
    quit: once(async () => {
      await addon.matchQuit({ player_id, match_id })
      race.write('isQuit', true)
      toast('退赛成功')
      replace('/pages/my/contestantInfoDesk/playerService', { id: match_id })
    }),

    async sos() {
      toast('正在发送SOS请求', { duration: 30_000 })
      const place = await whereToHelp()
      if (!place) return tellUnsent('手机没有找到你的位置，求助没有发出。请打开定位后再试，或者就近找工作人员。')
      const sending = sendReport('sos', { match_id, ...place })
      const late = new Promise<undefined>(done => setTimeout(done, PATIENCE))
      try {
        if ((await Promise.race([sending, late])) === undefined)
          tellUnsent('现在网络不好，有网络时会自动发送。请先就近找工作人员。')
        if ((await sending) !== undefined) toast('sos请求已发送')
      } catch (error) {
        if (error instanceof SignInNeeded) tellUnsent('登录后会自动发送。请先就近找工作人员。')
        throw error
      }
    },
  }
}

/** Nobody may wait for help that does not come: this stays until it is read, and says when the call went out after all. */
function tellUnsent(content: string) {
  const title = 'SOS还没有发出'
  toast(title)
  const notice = reactive({ title, content, showCancel: false, confirmText: '知道了' })
  const stop = watch(arrivedReport, report => {
    if (report?.kind === 'sos') Object.assign(notice, { title: 'SOS已经发出', content: '请留在原地，等待医疗救援。' })
  })
  void ask(notice).finally(stop)
}
