import { addon } from '@/core/api/addon'
import { HELP_ADVICE, adviseToCall120 } from '@/core/raceday/help-call-notice'
import { timeToTimestamp } from '@/core/values/dates'
import { isReplyLost, Refusal } from '@/core/api/failures'
import { updateHelpCallPlace, sendReport } from '@/core/raceday/field-reports'
import { ask, openOverlay, toast } from '@/platform/dialogs'
import { usePage } from '@/platform/pages'
import { oneAtATime } from '@/ui/actions/guards'
import RaceQuestion from '../parts/RaceQuestion.vue'
import { locateExactly, type HelpPlace, type useRunnerPosition } from './runner-position'
import { endReasonOf, isStatus, useRace, type Race } from './race'

export const confirmInRace = async (title: string, lines: string[]) =>
  !!(await openOverlay<boolean>(RaceQuestion, { title, lines }))

/**
 * Asks the runner twice whether they want to quit the race. The first question shows the race's title. If the race has
 * already ended for the runner, says so instead.
 */
export async function confirmQuitting(race: Race) {
  const end = endReasonOf(race)
  if (end) toast(end)
  const lines = [race.data.match_title, '确定放弃本场比赛？', '退赛后将不会有成绩和比赛证书', '报名费用亦不退还']
  return (
    !end &&
    (await confirmInRace('退赛确认', lines)) &&
    (await confirmInRace('退赛确认', ['确定放弃本场比赛？', '退赛后本场比赛无成绩！', '且无法恢复本场比赛资格！']))
  )
}

/** Returns whether the runner has quit the race, and if so, says so. */
export function tellIfLeft(race: Race) {
  if (race.hasLeft()) toast('您已退赛')
  return race.hasLeft()
}

/** Doctors are on duty from this long before the start. */
const DOCTORS_BEFORE_START_MS = 2 * 3_600_000
/** After the start, runners may be on the course for this long. */
const MAX_ON_COURSE_MS = 24 * 3_600_000

/** Whether doctors are on duty. In doubt this returns `there`, as the phone's data may be old: the servers decide. */
function doctorsAt({ data: { game_status, game_start_time } }: Race): 'there' | 'leaving' | 'none' {
  const since = Date.now() - timeToTimestamp(game_start_time)
  if (isStatus(game_status, 'over')) return since > MAX_ON_COURSE_MS ? 'none' : 'leaving'
  return since < -DOCTORS_BEFORE_START_MS && !isStatus(game_status, 'rollCall') && !isStatus(game_status, 'running')
    ? 'none'
    : 'there'
}

/**
 * Asks for confirmation before a call for help. If the runner has quit, or no doctors are on duty, it advises them to
 * dial 120 instead.
 */
export function useHelpQuestion(first = '确认发送SOS请求？') {
  const race = useRace()
  return async () => {
    if (race.hasLeft()) return adviseToCall120('您已退赛', `退赛后不能再发送SOS。${HELP_ADVICE}`)
    if (doctorsAt(race) === 'none') {
      const isOver = isStatus(race.data.game_status, 'over')
      return adviseToCall120(
        '现在没有医疗人员在岗',
        `${isOver ? '比赛已经结束' : '比赛还没有开始'}。需要急救请拨打120。`,
      )
    }
    return confirmInRace('SOS确认', [race.data.match_title, first, '发送SOS请求后，将会就近安排医疗救援'])
  }
}

const NO_REPLY_QUESTION = {
  content: '没有收到回复，您可能已经退赛。再提交一次退赛就能确认。',
  confirmText: '再次提交',
  cancelText: '稍后',
}

/**
 * Withdraws the runner from the race, and returns whether that is confirmed. If no reply comes, the runner may have
 * quit already: they are told so, and can submit again.
 */
async function leave(runner: { player_id: number; match_id: number }): Promise<boolean> {
  const isSent = navigator.onLine
  try {
    await addon.matchQuit(runner)
    return true
  } catch (error) {
    // Some servers refuse if the runner has already quit.
    if (error instanceof Refusal && error.message.includes('已退赛')) return true
    if (!(isReplyLost(error) && isSent)) throw error
    return !!(await ask(NO_REPLY_QUESTION)) && leave(runner)
  }
}

/** Place in a call for help before the phone has been located. The call is only sent once its place is known. */
const UNKNOWN_PLACE = { lng: '', lat: '', address: '' }

/** Requests to the servers during a race: quit it, and call for help. */
export function useRaceRequests({ whereToHelp }: Pick<ReturnType<typeof useRunnerPosition>, 'whereToHelp'>) {
  const { backTo } = usePage()
  const race = useRace()

  async function call(place: HelpPlace | typeof UNKNOWN_PLACE) {
    const { match_id } = race.data
    if (!(await sendReport('sos', { match_id, ...place }))) return
    toast('sos请求已发送')
    if (doctorsAt(race) === 'leaving')
      adviseToCall120('sos请求已发送', `比赛已经结束，医疗人员可能已经离岗。${HELP_ADVICE}`)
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
      toast('正在发送SOS请求', { duration: 30_000 })
      const known = await whereToHelp()
      await call(known?.place ?? UNKNOWN_PLACE)
      const place = known?.isVague && (await locateExactly())
      if (place) await updateHelpCallPlace({ match_id: race.data.match_id, ...place })
    },
  }
}
