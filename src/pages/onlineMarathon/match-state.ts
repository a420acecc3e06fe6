import { timeToTimestamp } from '@/core/values/dates'
import { spanParts } from '@/ui/page/clock'

/** When users can sign up for an event and when they can run it, in the servers' time format. */
export interface MatchTimes {
  reg_start_time: string
  reg_end_time: string
  match_start_time: string
  match_end_time: string
}

/** An event's record with default values, as the pages of online races use it. */
export const matchBlank = {
  id: 0,
  title: '',
  cover: '',
  poster: '',
  introduction: '',
  remark: '',
  reg_start_time: '',
  reg_end_time: '',
  match_start_time: '',
  match_end_time: '',
  /** 1: the user has entered the event. */
  user_regstatus: 0 as number | string,
  user_finish: 0 as number | string,
  /** `type` 1: the race follows a route with check points. */
  cate: {} as { type?: number | string },
}

const momentsOf = (match: MatchTimes) => ({
  opens: timeToTimestamp(match.reg_start_time),
  closes: timeToTimestamp(match.reg_end_time),
  starts: timeToTimestamp(match.match_start_time),
  ends: timeToTimestamp(match.match_end_time),
})

/** Text such as "距离比赛结束 1 天 5 小时" or "距离比赛结束 45 分钟"; empty if the servers name no time. */
function timeTo(what: string, from: number, to: number) {
  if (Number.isNaN(to)) return ''
  const { days, hours, minutes } = spanParts(to - from)
  if (days) return `距离${what} ${days} 天 ${hours} 小时`
  return `距离${what} ${hours ? `${hours} 小时 ` : ''}${minutes} 分钟`
}

/** Text for lists about the time to sign up, and whether sign-up is open. */
export function signUpStateAt(match: MatchTimes, now: number) {
  const { opens, closes } = momentsOf(match)
  if (now < opens) return { text: '报名未开始', isOpen: false }
  if (now > closes) return { text: '报名已结束', isOpen: false }
  return { text: timeTo('报名结束', now, closes), isOpen: true }
}

export function matchStateText(match: MatchTimes, now: number) {
  const { starts, ends } = momentsOf(match)
  if (now > ends) return '比赛已结束'
  return now < starts ? timeTo('比赛开始', now, starts) : timeTo('比赛结束', now, ends)
}

interface Step {
  label: string
  /** What a tap does. If undefined, a tap only shows `why` nothing happens. */
  act?: 'signUp' | 'start'
  why?: string
}

const steps = {
  notOpen: { label: '报名未开始', why: '比赛未开始' },
  closed: { label: '报名已结束', why: '比赛已结束' },
  open: { label: '立即报名', act: 'signUp' },
  notStarted: { label: '比赛未开始', why: '比赛未开始' },
  running: { label: '开始比赛', act: 'start' },
  over: { label: '赛事已结束', why: '比赛已结束' },
  finished: { label: '您已完成比赛', why: '比赛已结束' },
} satisfies Record<string, Step>

/** The next step for the user at an event; undefined if the servers name no times. */
export function nextStepAt(
  match: MatchTimes & Pick<typeof matchBlank, 'user_regstatus' | 'user_finish'>,
  now: number,
): Step | undefined {
  const { opens, closes, starts, ends } = momentsOf(match)
  const isEntered = Number(match.user_regstatus) === 1
  if (Number(match.user_finish) === 1) return steps.finished
  if (now > ends) return steps.over
  // The sign-up is over, and the race hasn't started yet.
  if (now > closes && now < starts) return steps.notStarted
  if (isEntered && now >= starts) return steps.running
  if (now < opens) return steps.notOpen
  if (isEntered) return now < starts ? steps.notStarted : undefined
  if (now < closes) return steps.open
  return now >= closes ? steps.closed : undefined
}
