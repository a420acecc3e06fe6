import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import type { Place } from '../server/map/ground'
import { races } from '../server/data/raceday/races'
import { visit } from './visit'

const { default: gcoord } = await import('gcoord')

const [{ course, event }] = races as [(typeof races)[0]]
const metresBetween = ([lng, lat]: Place, [toLng, toLat]: Place) =>
  Math.hypot((toLng - lng) * 111_319.5 * Math.cos((lat * Math.PI) / 180), (toLat - lat) * 111_319.5)
const metresFromStart = course.map((_, at) =>
  course.slice(0, at).reduce((sum, place, before) => sum + metresBetween(place, course[before + 1]!), 0),
)

/** The position after so many kilometres of today's course, as a phone reports it. */
function positionAtKm(number: number) {
  const at = metresFromStart.findIndex(
    metre => metre >= number * 1000 * (metresFromStart.at(-1)! / (event.groups[0]!.kilometres! * 1000)),
  )
  const [longitude, latitude] = gcoord.transform(course[at] as [number, number], gcoord.GCJ02, gcoord.WGS84)
  return { longitude, latitude, accuracy: 6 }
}

const MINUTES_PER_KM = 5.5

// This test comes first, while the servers know of no finish yet.
test("a runner who wasn't tracked for hours during a race is asked whether they have finished", async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: sampleUsers.zhe,
    place: positionAtKm(0),
  })
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.isOn('pages/my/contestantInfoDesk/runing')
  await phone.wait(15)
  await phone.sees('跑步中')
  await page.clock.fastForward(4 * 3_600_000)
  const { latitude, longitude, accuracy } = positionAtKm(0)
  await phone.moveTo({ latitude: latitude + 0.001, longitude: longitude + 0.001, accuracy })
  await phone.wait(11)
  await phone.sees('您已经完赛了吗？')
  await phone.tap('还没有')
  await phone.misses('您已经完赛了吗？')
  await phone.tap('已完赛')
  await phone.sees('提交后不能更改')
  await phone.tap('取消')
  expect(Number(await page.locator('.big:visible').first().textContent())).toBe(0)
})

test('a runner without a usable GPS position can report that they have finished', async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: sampleUsers.zhe,
    place: { ...positionAtKm(0), accuracy: 1500 },
  })
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.isOn('pages/my/contestantInfoDesk/runing')
  await phone.wait(5)
  await page.clock.fastForward(4 * 3_600_000)
  await phone.wait(11)
  await phone.tap('我已完赛')
  await phone.sees('提交后不能更改')
})

test('a runner of a later start group gets the right time, although they waited near the finish before', async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: sampleUsers.zhe,
    place: positionAtKm(0),
  })
  // Before the runner's start, the servers send no time.
  let data = {}
  await page.routeWebSocket(/./, socket =>
    socket.onMessage(() => socket.send(JSON.stringify({ client_id: '1', data }))),
  )
  await phone.reload()
  await phone.tap('赛中导航')
  await page.clock.fastForward(3.5 * 3_600_000)
  await phone.tap('开始比赛')
  await phone.wait(16)
  await phone.sees('您已经完赛了吗？')
  await phone.putAway()
  data = { time: { hour: 3, minute: 45, second: 0 } }
  await page.clock.fastForward(4 * 3_600_000)
  await phone.putAway(false)
  // The phone hasn't found its position yet.
  await phone.wait(16)
  await phone.tap('已完赛')
  await page.getByText(/^用时3:4.+提交后不能更改/).waitFor()
  await phone.tap('取消')
  await phone.moveTo({ ...positionAtKm(0), accuracy: 5 })
  await phone.wait(11)
  // They only answer half an hour after their arrival.
  data = {}
  await page.clock.fastForward(1_800_000)
  await phone.tap('已完赛')
  await page.getByText(/^用时0?3:4.+提交后不能更改/).waitFor()
})

test("a runner's whole race is tracked from start to finish, despite a reload and a lost network", async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: sampleUsers.zhe,
    place: positionAtKm(0),
  })
  const distance = async () => Number(await page.locator('.big:visible').first().textContent())
  let from = 0
  const runTo = async (number: number) => {
    // A position from just before the phone is put away must not count once it is taken out again.
    await phone.moveTo(positionAtKm(from + 0.1))
    await phone.putAway()
    await page.clock.fastForward((number - from) * MINUTES_PER_KM * 60_000)
    from = number
    await page.context().setGeolocation(positionAtKm(number))
    await phone.putAway(false)
    await phone.moveTo(positionAtKm(number))
    await phone.wait(11)
    await expect.poll(async () => Math.abs((await distance()) - number), { timeout: 20_000 }).toBeLessThan(0.08)
  }

  await phone.sees('A1025')
  await phone.tap('检录服务')
  await phone.isOn('pages/my/contestantInfoDesk/rollCall')
  await phone.back()
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.isOn('pages/my/contestantInfoDesk/runing')
  await phone.wait(5)
  await phone.sees('跑步中')
  await runTo(2)
  await phone.sees('1:3')

  await phone.tap('赛中导航')
  await phone.isOn('pages/my/contestantInfoDesk/gaming')
  await runTo(4)
  await phone.back()
  await phone.sees('跑步中')
  await phone.reload()
  await phone.sees('跑步中')
  await runTo(5)

  await phone.tap('SOS')
  await page.getByRole('button', { name: '确定' }).tap()
  await phone.sees('sos请求已发送')
  await phone.sees('等待医疗救援')
  await phone.tap('知道了')

  await phone.moveTo(positionAtKm(4.8))
  await phone.wait(11)
  expect(await distance()).toBeCloseTo(5, 1)

  await runTo(18)
  await phone.loseNetwork()
  await page.clock.fastForward(18.4 * MINUTES_PER_KM * 60_000)
  await phone.moveTo(positionAtKm(0))
  await phone.wait(11)
  await phone.sees('您已经完赛了吗？')
  // The runner only answers an hour later, at home. They still get the time of their arrival.
  await phone.putAway()
  await page.clock.fastForward(3_600_000)
  await page.context().setGeolocation({ ...positionAtKm(0), latitude: 31 })
  await phone.putAway(false)
  await phone.wait(16)
  await phone.tap('已完赛')
  await phone.sees('用时03:')
  await page.getByRole('button', { name: '确定' }).tap()
  await phone.sees('已完赛')
  expect(await distance()).toBe(36.4)
  expect(await page.locator('.run-panel dt:text("用时") + dd').textContent()).toMatch(/^03:/)
  await phone.tap('返回')
  await phone.isOn('pages/my/contestantInfoDesk/gameNav')
  await phone.back()
  await phone.loseNetwork(false)
  await phone.wait(5)
  await phone.sees('服务台')
  expect(await page.locator('.due:visible').textContent()).toContain('完赛包领取')
  await phone.tap('证书成绩')
  await phone.sees('您还未填写过赛后反馈问卷')
})

test("a runner who withdraws before the start has to confirm it twice, and can't start the race", async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', { signedIn: true })
  const agree = () => page.getByRole('button', { name: '确定' }).last().tap()
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.sees('比赛未开始')
  await phone.tap('退赛')
  await agree()
  await phone.sees('且无法恢复本场比赛资格！')
  await phone.loseReply('Player/quit')
  await agree()
  await phone.sees('您可能已经退赛')
  await phone.tap('再次提交')
  await phone.isOn('pages/my/contestantInfoDesk/playerService')
  await expect.poll(() => page.locator('[data-page*="contestantInfoDesk"]').count()).toBe(1)
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.sees('您已退赛')
})

test("a runner's finished race is also shown as finished on another phone", async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', { signedIn: sampleUsers.man })
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.wait(5)
  await phone.sees('已完赛')
  expect(await page.locator('.big:visible').first().textContent()).toContain('36.40')
})

test('a runner can call for help while the servers are busy, and the call is sent as soon as possible', async () => {
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: sampleUsers.zhe,
    place: positionAtKm(0),
  })
  await phone.sees('A1025')
  const busy = /matchInfo|getRoute|help\/create/
  await page.route(busy, route => route.fulfill({ json: { code: 0, msg: '系统繁忙，请稍后再试', data: null } }))
  await phone.reload()
  await phone.tap('赛中导航')
  await phone.tap('开始比赛')
  await phone.wait(5)
  await phone.tap('SOS')
  await page.getByRole('button', { name: '确定' }).tap()
  await phone.sees('SOS还没有发出')
  await page.unroute(busy)
  await phone.wait(11)
  await phone.sees('SOS已经发出')
  // A screen reader reads the new text, too, and then goes on where the call was made.
  await page.getByRole('dialog', { name: 'SOS已经发出' }).waitFor()
  await phone.tap('知道了')
  await page.locator(':focus[aria-label=SOS]').waitFor()
})

test("a runner's call for help contains their current position even if location is off in the app's settings", async () => {
  const anHourAgo = { lng: 122.8, lat: 31.1, address: '白鹭桥', at: Date.now() - 3_600_000 }
  const { page, phone } = await visit('/pages/my/contestantInfoDesk/playerService', {
    signedIn: sampleUsers.zhe,
    place: { longitude: 122.9, latitude: 31.2, accuracy: 6 },
    storage: { 'fenwshop:config': '{"map":false}', lastPlace: JSON.stringify(anHourAgo) },
  })
  await phone.tap('赛中导航')
  await phone.tap('SOS')
  const call = page.waitForRequest('**/help/create')
  await page.getByRole('button', { name: '确定' }).tap()
  expect((await call).postDataJSON().lng).toBeCloseTo(122.904, 2)
})
