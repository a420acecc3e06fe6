import { expect, it } from 'vitest'
import { formatDate, timeToTimestamp } from '@/core/values/dates'
import { matchStateText, signUpStateAt, nextStepAt } from './match-state'

const MINUTE_MS = 60_000
const DAY_MS = 24 * 60 * MINUTE_MS
const now = timeToTimestamp('2026-12-23 12:00:00')

/** An event whose times are given in days from now. */
const eventAt = (days: readonly [opens: number, closes: number, starts: number, ends: number]) => {
  const [reg_start_time = '', reg_end_time = '', match_start_time = '', match_end_time = ''] = days.map(away =>
    formatDate(now + away * DAY_MS, 'yyyy-MM-dd hh:mm:ss'),
  )
  return { reg_start_time, reg_end_time, match_start_time, match_end_time }
}

it.each([
  ['before sign-up opens', [1, 2, 3, 4], '报名未开始', '报名未开始'],
  ['during sign-up, before the race', [-1, 1, 2, 3], '立即报名', '比赛未开始'],
  ['during both sign-up and race', [-2, 1, -1, 3], '立即报名', '开始比赛'],
  ['between sign-up and race', [-2, -1, 1, 3], '比赛未开始', '比赛未开始'],
  ['during the race, after sign-up', [-3, -2, -1, 3], '报名已结束', '开始比赛'],
  ['after the race', [-4, -3, -2, -1], '赛事已结束', '赛事已结束'],
  ['without times', [NaN, NaN, NaN, NaN], undefined, undefined],
] as const)('offers users the right next step of an event: %s', (_, days, stranger, entrant) => {
  const labelFor = (user_regstatus: number | string, user_finish = 0) =>
    nextStepAt({ ...eventAt(days), user_regstatus, user_finish }, now)?.label
  expect([labelFor(0), labelFor(1), labelFor('1')]).toEqual([stranger, entrant, entrant])
  expect(labelFor(1, 1)).toBe('您已完成比赛')
})

it('shows the time left until sign-up closes, or until the race starts or ends', () => {
  const hours = (count: number, minutes = 0) => (count * 60 + minutes) / (24 * 60)
  const closingIn = (days: number) => signUpStateAt(eventAt([-1, days, 9, 10]), now).text
  expect([hours(29, 30), hours(5, 3), hours(0, 45.5), hours(0, 0.5)].map(closingIn)).toEqual([
    '距离报名结束 1 天 5 小时',
    '距离报名结束 5 小时 3 分钟',
    '距离报名结束 45 分钟',
    '距离报名结束 0 分钟',
  ])
  expect(matchStateText(eventAt([2, 3, 4, 5]), now)).toBe('距离比赛开始 4 天 0 小时')
  expect(matchStateText(eventAt([-2, -1, -1, 1]), now)).toBe('距离比赛结束 1 天 0 小时')
})
