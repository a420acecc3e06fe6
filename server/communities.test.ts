// @vitest-environment node
import { expect, it } from 'vitest'
import { app } from './app'
import { communityOf, memberOf } from './data/people/communities'
import { block } from './data/people/follows'
import { noticesOf } from './data/people/notices'
import { sampleUsers, type Person } from './data/people/people'

type Name = keyof typeof sampleUsers
const ask = async (who: Name, path: string, form?: Record<string, string>) => {
  const headers = { token: sampleUsers[who].token, 'content-type': 'application/json' }
  const body = form && JSON.stringify(form)
  const address = `/api/v1/find/sports_group/${path}`
  return (await app.request(address, { method: form ? 'POST' : 'GET', headers, body })).json()
}

const HILLS = communityOf(2)
const membership = (who: Name) => memberOf(HILLS, sampleUsers[who].id)?.id
/** In HILLS, 许青禾 is president, 叶知秋 vice-president, 苏木 and 周江平 are members, and 陈哲 isn't one. */
const settings = { id: '2', title: '栖云山野', remark: '新的简介', isAuth: '1', lng: '122.9', lat: '31.2' }
const plan = { sgid: '2', sportsitem_id: '1', title: '夜爬', startime: '2031-01-01 20:00', endtime: '2031-01-01 22:00' }

it.each<[deed: string, mayNot: Name[], may: Name, path: () => string, form?: Record<string, string>]>([
  ['change the settings of a community', ['zhe', 'mu'], 'ye', () => 'sportsGroupEdit', settings],
  ['appoint a vice-president', ['zhe', 'mu', 'ye'], 'qing', () => `cancelVicePre?id=${membership('mu')}`],
  ['remove a vice-president', ['zhe', 'zhou', 'ye'], 'qing', () => `kick?id=${membership('mu')}`],
  ['remove a member', ['zhe', 'zhou'], 'ye', () => `kick?id=${membership('zhou')}`],
  ['plan an activity', ['zhe', 'ye'], 'qing', () => 'activityAdd', plan],
  ['cancel an activity', ['zhe', 'ye'], 'qing', () => `activityCanel?id=${HILLS.planned.at(-1)?.id}`],
  ['hand over the presidency', ['zhe', 'ye'], 'qing', () => `tranPre?id=${membership('ye')}`],
  ['leave a community', ['zhe', 'ye'], 'qing', () => 'out?id=2'],
])('lets users %s only if their role allows it', async (_, mayNot, may, path, form) => {
  for (const who of mayNot) expect(await ask(who, path(), form), who).toMatchObject({ code: 0 })
  expect(await ask(may, path(), form)).toMatchObject({ code: 1 })
})

it('lets only the current president change activities', async () => {
  // 许青禾 planned the activity, and has handed the presidency over to 叶知秋 since.
  expect(HILLS.planned.at(-1)?.organiser).toBe(sampleUsers.qing.id)
  const changed = { ...plan, id: String(HILLS.planned.at(-1)?.id), title: '晨爬' }
  expect(await ask('qing', 'activityEdit', changed)).toMatchObject({ code: 0 })
  expect(await ask('ye', 'activityEdit', changed)).toMatchObject({ code: 1 })

  HILLS.members.length = 0
  await ask('zhe', 'join', { id: '2' })
  expect(memberOf(HILLS, sampleUsers.zhe.id)?.role).toBe(2)
})

it('notifies participants when an activity is moved or cancelled, but not when its text changes', async () => {
  const meeting = communityOf(1).planned[1]!
  const told = (who: Name) => noticesOf(sampleUsers[who].id).filter(({ title }) => title.includes('迎新年夜跑')).length
  const change = (words: object) =>
    ask('zhe', 'activityEdit', { ...plan, id: `${meeting.id}`, title: '迎新年夜跑', ...words })
  await change({})
  expect([told('zhe'), told('qing')]).toEqual([0, 1])
  await change({ remark: '带头灯' })
  expect(told('qing')).toBe(1)
  await ask('zhe', `activityCanel?id=${meeting.id}`)
  expect([told('zhe'), told('qing')]).toEqual([0, 2])
})

it('the president of a community still sees members who have blocked the president', async () => {
  const { zhe, qing } = sampleUsers
  block(qing.id, zhe.id)
  const activity = communityOf(1).planned[0]!
  activity.people = [zhe.id, qing.id]
  const sees = async (who: Name, other: Person, path: string) =>
    JSON.stringify(await ask(who, path)).includes(other.nickname)
  for (const path of ['members?id=1&limit=99', `activityMember?id=${activity.id}&limit=99`]) {
    expect(await sees('qing', zhe, path)).toBe(false)
    expect(await sees('zhe', qing, path)).toBe(true)
  }
})

it('lets the president leave a community only if it has no other members', async () => {
  const runners = communityOf(1)
  await ask('man', 'out?id=1')
  expect(runners.planned.flatMap(({ people }) => people)).not.toContain(sampleUsers.man.id)
  expect(await ask('zhe', 'out?id=1')).toMatchObject({ code: 0 })
  runners.members = runners.members.filter(({ person }) => person === sampleUsers.zhe.id)
  expect(await ask('zhe', 'out?id=1')).toMatchObject({ code: 1 })
})
