import { expect, test, vi } from 'vitest'
import { session } from '@/core/session/session'
import { openActivity, stateOf, type Activity } from './activities'

const activity: Activity = {
  id: 7,
  title: '夜跑',
  cover: '/a.png',
  start_time: '',
  sp_stime: '',
  sp_etime: '',
  act_type: 1,
}

test.each([
  [{ sp_status: 2, act_status: 3 }, '进行中'],
  [{ sp_status: '3', act_status: 2 }, '报名结束'],
  [{ sp_status: 0, act_status: 3 }, '活动结束'],
  [{ sp_status: '', act_status: '1' }, '未开始'],
])('an activity with the states %o is shown as "%s"', (states, words) => {
  expect(stateOf({ ...activity, ...states }).state).toBe(words)
})

test.each([
  [{ switch: 1 }, '/pages/sportsmeeting/password', { id: 7, type: 1 }],
  [{ act_type: '5', switch: '0' }, '/pages/sportsmeeting/detail', { id: 7 }],
  [{ act_type: 2 }, './game_activity', { id: 7 }],
  [{ act_type: 3 }, '/pages/onlineMarathon/onlineSign', { matchId: 7 }],
  [{ act_type: 4, app_jump_url: '/pages/venue/venue' }, '/pages/venue/venue', { id: 7 }],
])('an activity with the fields %o opens the page %s', (change, target, query) => {
  const open = vi.fn()
  openActivity({ ...activity, ...change }, { open } as never)
  expect(open.mock.calls).toEqual([[target, query]])
})

test("opens the web page of an activity only if the page's address contains an id", () => {
  const ways = { open: vi.fn() } as never
  openActivity({ ...activity, app_jump_url: `${location.origin}/h5/none` }, ways)
  expect(session.vuex_webs.path).toBeUndefined()
  openActivity({ ...activity, app_jump_url: `${location.origin}/h5/walk?12` }, ways)
  expect(session.vuex_webs.path).toMatch(/\/h5\/walk\?data=\{"id":"12","token":"","baseUrl":"[^"]+"\}&timestamp=\d+$/)
})
