import { addon } from '@/core/api/addon'
import { HELP_ADVICE, sendToPhone } from '@/core/call-notice'
import { timeToTimestamp } from '@/core/dates'
import { isLost, Refusal } from '@/core/failures'
import { moveCall, sendReport } from '@/core/field-reports'
import { ask, lay, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { oneAtATime } from '@/ui/actions/guards'
import RaceQuestion from '../parts/RaceQuestion.vue'
import { laterPlace, type HelpPlace, type useRunner } from './here'
import { endOf, isStatus, useRace, type Race } from './race'

export const agrees = async (title: string, lines: string[]) => !!(await lay<boolean>(RaceQuestion, { title, lines }))

/** Nobody leaves a race with one tap, and nobody another than they mean, or one that they have run. */
export async function wantsToQuit(race: Race) {
  const end = endOf(race)
  if (end) toast(end)
  const lines = [race.data.match_title, '确定放弃本场比赛？', '退赛后将不会有成绩和比赛证书', '报名费用亦不退还']
  return (
    !end &&
    (await agrees('退赛确认', lines)) &&
    (await agrees('退赛确认', ['确定放弃本场比赛？', '退赛后本场比赛无成绩！', '且无法恢复本场比赛资格！']))
  )
}

/** Says so to whoever has left the race, and answers whether they have. */
export function tellIfLeft(race: Race) {
  if (race.hasLeft()) toast('您已退赛')
  return race.hasLeft()
}

/** Doctors come so long (ms) before a race's start, and so long after it somebody may still be on its course. */
const ROLL_CALL = 2 * 3_600_000
const LONGEST = 24 * 3_600_000

/** What the phone knows may be old: whoever doubts lets the servers say. */
function doctorsAt({ data: { game_status, game_start_time } }: Race): 'there' | 'leaving' | 'none' {
  const since = Date.now() - timeToTimestamp(game_start_time)
  if (isStatus(game_status, 'over')) return since > LONGEST ? 'none' : 'leaving'
  return since < -ROLL_CALL && !isStatus(game_status, 'rollCall') && !isStatus(game_status, 'running')
    ? 'none'
    : 'there'
}

/** Asks whoever taps SOS whether they mean it. Where nobody would hear them, it says who does. */
export function useHelpQuestion(first = '确认发送SOS请求？') {
  const race = useRace()
  return async () => {
    if (race.hasLeft()) return sendToPhone('您已退赛', `退赛后不能再发送SOS。${HELP_ADVICE}`)
    if (doctorsAt(race) === 'none') {
      const isOver = isStatus(race.data.game_status, 'over')
      return sendToPhone('现在没有医疗人员在岗', `${isOver ? '比赛已经结束' : '比赛还没有开始'}。需要急救请拨打120。`)
    }
    return agrees('SOS确认', [race.data.match_title, first, '发送SOS请求后，将会就近安排医疗救援'])
  }
}

const UNANSWERED = {
  content: '没有收到回复，您可能已经退赛。再提交一次退赛就能确认。',
  confirmText: '再次提交',
  cancelText: '稍后',
}

/** Nobody runs on for nothing: who gets no reply may have left the race, and is told. Answers whether they have. */
async function leave(runner: { player_id: number; match_id: number }): Promise<boolean> {
  const isSent = navigator.onLine
  try {
    await addon.matchQuit(runner)
    return true
  } catch (error) {
    // Some servers let nobody leave twice.
    if (error instanceof Refusal && error.message.includes('已退赛')) return true
    if (!(isLost(error) && isSent)) throw error
    return !!(await ask(UNANSWERED)) && leave(runner)
  }
}

/** A call for help without a place waits until the phone is found. */
const NOWHERE = { lng: '', lat: '', address: '' }

/** What the servers are asked for on the way. */
export function useHelp({ whereToHelp }: Pick<ReturnType<typeof useRunner>, 'whereToHelp'>) {
  const { backTo } = usePage()
  const race = useRace()

  async function call(place: HelpPlace | typeof NOWHERE) {
    const { match_id } = race.data
    if (!(await sendReport('sos', { match_id, ...place }))) return
    toast('sos请求已发送')
    if (doctorsAt(race) === 'leaving')
      sendToPhone('sos请求已发送', `比赛已经结束，医疗人员可能已经离岗。${HELP_ADVICE}`)
  }

  return {
    quit: oneAtATime(async () => {
      const { match_id, player_id } = race.data
      if (!(await leave({ player_id, match_id }))) return
      race.write('isQuit', true)
      toast('退赛成功')
      backTo('/pages/my/contestantInfoDesk/playerService', { id: match_id })
    }),

    async sos() {
      const calledAt = Date.now()
      toast('正在发送SOS请求', { duration: 30_000 })
      const known = await whereToHelp()
      await call(known?.place ?? NOWHERE)
      const place = known?.isVague && (await laterPlace())
      if (place) await moveCall({ match_id: race.data.match_id, ...place }, calledAt)
    },
  }
}
