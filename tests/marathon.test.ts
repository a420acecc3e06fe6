import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { phoneOf } from './phone'
import { visit } from './visit'

const START = { latitude: 31.2, longitude: 122.9, accuracy: 8 }

/** Returns a function that moves the phone east at 4 m/s for some seconds. */
function runner({ moveTo, wait }: ReturnType<typeof phoneOf>, from = START.longitude) {
  let longitude = from
  return async (seconds: number) => {
    for (let second = 0; second < seconds; second++) {
      longitude += 0.000042
      await moveTo({ ...START, longitude })
      await wait(1)
    }
    return longitude
  }
}
const shownDistance = async (page: Page) => Number(await page.locator('.run-panel .distance').textContent())

test('a runner resumes and finishes an online race after a restart of the app', async () => {
  const { page: closed, phone: before } = await visit('/pages/onlineMarathon/runAndroid?matchId=8', {
    signedIn: true,
    place: START,
  })
  const context = closed.context()
  await before.sees('暂停')
  const reached = await runner(before)(30)
  expect(await shownDistance(closed)).toBeGreaterThan(0.07)
  await closed.close()

  const page = await context.newPage()
  const phone = phoneOf(page, context)
  await page.goto(`${new URL(closed.url()).origin}/`)
  await phone.sees('检测到你有意外退出的赛事')
  await phone.tap('继续比赛')
  await phone.sees('暂停')
  // The runner goes on some 2 km away, as if they had taken a bus meanwhile. That distance must not count.
  await runner(phone, reached + 0.02)(30)
  expect(await shownDistance(page)).toBeGreaterThan(0.15)
  expect(await shownDistance(page)).toBeLessThan(0.25)

  let sent = 0
  await page.route('**/saveCoordinateHistory', async route => {
    if (!sent++) await route.fetch()
    await route.abort()
  })
  await phone.tap('暂停')
  await phone.hold('长按结束')
  await phone.tap('确认')
  await phone.isOn('pages/onlineMarathon/finishMap')
  await phone.sees('线上赛成绩已上传')
  expect(sent).toBe(1)
  await phone.tap('分享')
  await page.getByAltText('海报').waitFor()
})

test('a run that a runner records offline is uploaded when they next open the app, on any page', async () => {
  const { page: closed, phone: before } = await visit('/pages/onlineMarathon/ongoing?matchId=8', {
    signedIn: true,
    place: START,
    iphone: true,
    kept: true,
  })
  const context = closed.context()
  await before.isKept('/static/sport/resavePosition.png')
  await before.isKept()
  await before.loseNetwork()
  await before.tap('立即比赛')
  await before.sees('暂停')
  await runner(before)(12)
  await before.tap('暂停')
  await before.hold('长按结束')
  await before.tap('确认')
  await before.isOn('pages/onlineMarathon/finishMap')
  await before.sees('成绩待上传')
  // While this run waits to be uploaded, the user can begin the next one.
  await closed.evaluate(() => (location.hash = '#/pages/onlineMarathon/runIOS?matchId=8'))
  await before.sees('暂停')
  await before.sees('0.00')
  await closed.close()
  await context.setOffline(false)

  const page = await context.newPage()
  await page.goto(`${new URL(closed.url()).origin}/#/pages/my/help`)
  await phoneOf(page, context).sees('线上赛成绩已上传')
  // The first run is no longer stored, and the second one isn't marked as ended.
  expect(await page.evaluate(() => localStorage.getItem('marathonOnlineData'))).not.toContain('"ended"')
})

test.each([
  ['', false],
  [', and sees the result even if the app reloads then', true],
])("a runner whose session expires during an online race needn't sign in until the end%s", async (_, reloads) => {
  const { page, phone } = await visit('/pages/onlineMarathon/runIOS?matchId=8', {
    signedIn: true,
    place: START,
    iphone: true,
  })
  await phone.sees('暂停')
  const run = runner(phone)
  await run(12)
  await phone.putAway()
  await page.evaluate(() => {
    // As if another tab had noticed that the session has expired.
    localStorage.setItem(
      'lifeData',
      localStorage.getItem('lifeData')!.replace(/"vuex_token":"[^"]*"/, '"vuex_token":""'),
    )
    dispatchEvent(new StorageEvent('storage', { key: 'lifeData' }))
  })
  await phone.putAway(false)
  await run(5)
  await phone.tap('暂停')
  await phone.hold('长按结束')
  await phone.tap('确认')
  await phone.isOn('pages/new-login/phoneLogin')

  if (reloads) await phone.reload()
  await phone.type('请输入手机号', '13800138000')
  await phone.tap('同意Quenlo体育')
  await phone.tap('获取验证码')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  // Without a reload, the runner has to end the run again.
  if (!reloads) {
    await phone.isOn('pages/onlineMarathon/runIOS')
    await phone.hold('长按结束')
  }
  await phone.isOn('pages/onlineMarathon/finishMap')
})

test('a runner who stops just short of the distance is warned, and can run the rest', async () => {
  const { page, phone } = await visit('', { signedIn: true, place: START })
  await page.route('**/formsuccess', async route => {
    const { data, ...reply } = (await (await route.fetch()).json()) as { data: { group: object } }
    await route.fulfill({ json: { ...reply, data: { ...data, user_kilometer: 0, group: { ...data.group, km: 2 } } } })
  })
  await page.evaluate(() => (location.hash = '#/pages/onlineMarathon/runAndroid?matchId=8'))
  await phone.sees('暂停')
  let { longitude } = START
  const runTo = async (kilometres: number, seconds = 1) => {
    while ((await shownDistance(page)) < kilometres) {
      await phone.moveTo({ ...START, longitude: (longitude += 0.00005 * seconds) })
      await phone.wait(seconds)
    }
    await phone.tap('暂停')
    await phone.hold('长按结束')
  }
  await runTo(1.8, 10)
  await phone.tap('暂不')
  await phone.tap('继续')
  await runTo(1.99)
  await phone.tap('暂不')
  await phone.tap('继续')
  await runTo(2)
  await phone.isOn('pages/onlineMarathon/finishMap')
})

test('a runner who passes all check points of an online race wins a medal', async () => {
  const { page, phone, send } = await visit('/pages/onlineMarathon/routeMap?matchId=9', {
    signedIn: true,
    place: START,
  })
  await phone.sees('6个打卡点')
  await phone.tap('距离起点')
  await phone.sees('您还未到达起点')
  await phone.tap('取消')

  const reply = await send('/api/om/Match/formsuccess', { match_id: 9 })
  const { data } = (await reply.json()) as { data: { group: { line_data: string } } }
  const points = JSON.parse(data.group.line_data) as { lat: number; lng: number }[]
  const { default: gcoord } = await import('gcoord')
  const stand = async ({ lat, lng }: { lat: number; lng: number }) => {
    const [longitude, latitude] = gcoord.transform([lng, lat] as [number, number], gcoord.GCJ02, gcoord.WGS84)
    await phone.moveTo({ latitude, longitude, accuracy: 8 })
  }
  await stand(points[0])
  await phone.tap('开始比赛')
  await phone.sees('长按结束')
  await stand(points[0])
  for (const [at, to] of points.entries()) {
    const from = points[Math.max(at - 1, 0)]
    for (let part = at ? 0.05 : 1; part <= 1.001; part += 0.05) {
      await stand({ lat: from.lat + (to.lat - from.lat) * part, lng: from.lng + (to.lng - from.lng) * part })
      await phone.wait(15)
    }
  }
  // A short touch must not end the run.
  await phone.hold('长按结束', 1)
  await phone.hold('长按结束')
  await phone.isOn('pages/onlineMarathon/finishMap')
  await phone.sees('恭喜你获得赛事奖牌')

  // The user has already finished this event. A further run can be ended early without a question, and wins no medal.
  await phone.tap('收下奖牌')
  const known = page.waitForResponse('**/om/Match/detail')
  await page.evaluate(() => (location.hash = '#/pages/onlineMarathon/runAndroidRoute?matchId=9'))
  await known
  await phone.sees('长按结束')
  await stand(points[0])
  await phone.wait(5)
  await stand(points[1])
  await phone.hold('长按结束')
  await phone.isOn('pages/onlineMarathon/finishMap')
  await phone.wait(1)
  expect(await page.getByText('恭喜你获得赛事奖牌').filter({ visible: true }).count()).toBe(0)
})

test("a user's offline walk is saved as soon as the network is back", async () => {
  const { page, phone } = await visit('/pages/onlineMarathon/walkAndroid?title=江边健步走', {
    signedIn: true,
    kept: true,
  })

  await phone.isKept()
  await phone.loseNetwork()
  await phone.tap('开始')
  await phone.wait(5)
  await phone.sees('长按结束')
  await phone.walk(200)
  await phone.wait(100)
  await phone.sees('0.13')
  await phone.hold('长按结束', 4.1)
  await phone.sees('有网络时会自动保存')
  await phone.sees('本次步数')
  let saved = 0
  await page.route('**/v2/Outdoor/saveHistory', async route => {
    saved++
    await route.fetch()
    await route.abort()
  })
  await phone.loseNetwork(false)
  await phone.sees('保存成功')
  expect(saved).toBe(1)
})

test('a user can add the steps of a new walk to an earlier unfinished walk', async () => {
  const { page, phone } = await visit('/pages/onlineMarathon/healthWalk', { signedIn: true })
  await page.evaluate(async () => {
    const { vuex_token: token } = JSON.parse(localStorage.getItem('lifeData')!) as { vuex_token: string }
    const earlier = 'type=msg&walk_type=1&rarget=0&state=1&time=3000&step=5000'
    await fetch(`/api/v2/Outdoor/saveCoordinate?${earlier}`, { headers: { token } })
  })
  await phone.refuse('v2/Outdoor/saveCoordinate', '系统繁忙，请稍后再试')
  await page.route('**/v2/Outdoor/saveCoordinate*', route => route.abort(), { times: 1 })
  await page.evaluate(() => (location.hash = '#/pages/onlineMarathon/walkAndroid'))
  await phone.tap('开始')
  await phone.wait(5)
  await phone.walk(100)
  await phone.sees('0.07')
  await phone.wait(10)
  await phone.wait(10)
  await phone.sees('已经走了5000步')
  await phone.tap('接着走')
  await phone.sees('5100')
  await phone.hold('长按结束', 4.1)
  await phone.isOn('pages/onlineMarathon/scoreSettlement')
  await phone.sees('5100')
})

test('a runner has to confirm that they want to end an online race early', async () => {
  const { page, phone } = await visit('/pages/onlineMarathon/runStartIos?matchId=8', { signedIn: true, iphone: true })
  await phone.sees('暂停')
  await phone.walk(2000)
  await phone.wait(600)
  await phone.sees('1.30')
  await phone.tap('暂停')
  await phone.hold('长按结束', 4.1)
  await phone.tap('暂不')
  let saved = 0
  await page.route('**/v1/Outdoor/saveHistoryStep', async route => (saved++, await route.fetch(), route.abort()))
  await phone.hold('长按结束', 4.1)
  await phone.tap('确认')
  await phone.isOn('pages/onlineMarathon/scoreSettlement')
  await phone.sees('新年百里跑')
  expect(saved).toBe(1)
})

test('a runner who ends a race offline sees their distance before the result is uploaded', async () => {
  const { phone } = await visit('/pages/onlineMarathon/runStartAndroid?matchId=8', { signedIn: true })
  await phone.sees('暂停')
  await phone.sees('新年百里跑')
  await phone.walk(2000)
  await phone.wait(600)
  await phone.tap('暂停')
  await phone.loseNetwork()
  await phone.hold('长按结束', 4.1)
  await phone.tap('确认')
  await phone.sees('成绩待上传')
  await phone.sees('1.30')
  await phone.loseNetwork(false)
  await phone.sees('赛事进行中')
})
