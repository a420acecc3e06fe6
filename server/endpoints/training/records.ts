import { endpoints, replyWithBody, type Fields } from '../../api'
import { dayOf, inDays, PAST_WEEK_DAYS } from '../../data/dates'
import { entriesOf } from '../../data/events/entries'
import { effortsOf, sumOf, type Effort } from '../../data/training/efforts'
import { paceText } from '../../data/training/workouts'

const clock = (seconds: number) =>
  [seconds / 3600, (seconds / 60) % 60, seconds % 60].map(part => String(Math.floor(part)).padStart(2, '0')).join(':')
const round = (kilometres: number) => Math.round(kilometres * 100) / 100
const distanceOf = (runs: Effort[]) => round(runs.reduce((sum, { kilometres }) => sum + kilometres, 0))

const runsOf = (person: number, since?: Date) => effortsOf(person, since?.getTime()).filter(({ kind }) => kind === 2)

/** The last twelve months including this one, such as 2026-12. */
function lastMonths() {
  const [year = 0, month = 0] = dayOf(new Date()).split('-').map(Number)
  return Array.from({ length: 12 }, (_, at) => new Date(Date.UTC(year, month - 12 + at)).toISOString().slice(0, 7))
}
const firstOf = (month: string) => new Date(`${month}-01T00:00:00+08:00`)

/**
 * By the number of a period: when it begins, and the points of its chart. Each point sums up the time since the
 * previous point.
 */
const PERIODS: Record<string, { since(): Date; points(runs: Effort[]): { day: string; runs: Effort[] }[] }> = {
  1: { since: () => inDays(-PAST_WEEK_DAYS), points: runs => pointsOfDays(runs, 7, 1) },
  2: { since: () => inDays(-29), points: runs => pointsOfDays(runs, 6, 5) },
  3: {
    since: () => firstOf(lastMonths()[0]!),
    points: runs =>
      lastMonths().map(month => ({
        day: `${Number(month.slice(5))}月`,
        runs: runs.filter(({ time }) => dayOf(time).startsWith(month)),
      })),
  },
}

function pointsOfDays(runs: Effort[], count: number, days: number) {
  return Array.from({ length: count }, (_, at) => {
    const last = (at + 1 - count) * days
    const [from, to] = [inDays(last - days + 1), inDays(last + 1)]
    return { day: dayOf(inDays(last)).slice(5), runs: runs.filter(({ time }) => time >= from && time < to) }
  })
}

function reportOf(person: number, { status = '' }: Fields) {
  const { since, points } = PERIODS[status] ?? PERIODS[1]!
  const runs = runsOf(person, since())
  const { seconds, kcal } = sumOf(runs)
  const distance = distanceOf(runs)
  return {
    distance,
    speed: distance ? `${paceText(distance, seconds)}”` : NO_VALUE,
    run_time: clock(seconds),
    consume: kcal,
    run_num: runs.length,
    chart: {
      title: '跑量（公里）',
      data: points(runs).map(({ day, runs }) => ({ day, value: distanceOf(runs) })),
    },
  }
}

const [HALF, FULL] = [21.0975, 42.195]
const NO_VALUE = '–'

function bestOf(person: number) {
  const runs = runsOf(person, firstOf(lastMonths()[0]!))
  const most = (measure: (run: Effort) => number) => runs.toSorted((a, b) => measure(b) - measure(a))[0]
  const farthest = most(({ kilometres }) => kilometres)
  const longest = most(({ seconds }) => seconds)
  const fastest = most(({ kilometres, seconds }) => kilometres / seconds)
  /** The best time over a distance. Only whole runs are timed, so it follows from their average pace. */
  const timeOver = (way: number) => {
    const times = runs.filter(({ kilometres }) => kilometres >= way).map(run => (run.seconds / run.kilometres) * way)
    return times.length ? clock(Math.min(...times)) : NO_VALUE
  }
  return {
    max_distance: {
      value: farthest ? round(farthest.kilometres) : NO_VALUE,
      datetime: farthest ? dayOf(farthest.time) : '',
    },
    max_time: { value: longest ? clock(longest.seconds) : NO_VALUE, datetime: longest ? dayOf(longest.time) : '' },
    max_speed: fastest ? Math.round((fastest.kilometres / fastest.seconds) * 36_000) / 10 : NO_VALUE,
    five_km: timeOver(5),
    ten_km: timeOver(10),
    halfTime: timeOver(HALF),
    wholeTime: timeOver(FULL),
    halfNum: runsOf(person).filter(({ kilometres }) => kilometres >= HALF && kilometres < FULL).length,
    wholeNum: runsOf(person).filter(({ kilometres }) => kilometres >= FULL).length,
  }
}

export default endpoints({
  'POST /addons/running/Motion/motionReport': ({ user, fields }) => reportOf(user.id, fields),
  'POST /addons/running/Motion/bestResult': ({ user }) =>
    replyWithBody({ code: 1, msg: '', data: null, ...bestOf(user.id) }),
  'POST /addons/match/player/matchStageResult': ({ user, fields }) => {
    const entry = entriesOf(user.id).find(
      ({ event, group, result }) =>
        result && event.id === Number(fields.match_id) && (!fields.batch_id || group.id === Number(fields.batch_id)),
    )
    const { kilometres = 0, seconds = 0 } = entry?.result ?? {}
    const marks = Array.from({ length: Math.floor(kilometres) }, (_, at) => at + 1)
    // No times are stored for single kilometres. The chart assumes that runners are faster at the start and the end.
    const pace = (mark: number) =>
      (seconds / 60 / kilometres) * (1 - 0.06 * Math.cos((mark / marks.length) * 2 * Math.PI))
    return { xData: marks.map(mark => `${mark}公里`), area: marks.map(mark => round(pace(mark))) }
  },
})
