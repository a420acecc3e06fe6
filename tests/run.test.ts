import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { phoneOf } from './phone'
import { visit } from './visit'

const START = { latitude: 31.2, longitude: 122.9, accuracy: 8 }

/**
 * Returns a function that moves the phone east or, with `direction` -1, west, at 10 m/s for some seconds. It first
 * waits until the servers know where the run began.
 */
function runner(page: Page, { moveTo, wait }: ReturnType<typeof phoneOf>) {
  let { longitude } = START
  const underway = page.waitForResponse('**/saveCoordinate*', { timeout: 0 }).catch(() => {})
  return async (seconds: number, direction = 1) => {
    await moveTo({ ...START, longitude })
    await underway
    for (let second = 0; second < seconds; second++) {
      longitude += 0.000105 * direction
      await moveTo({ ...START, longitude })
      await wait(1)
    }
  }
}

/** Opens a workout, and waits until its countdown is over. `run` moves the phone. */
async function startWorkout(model: '开始跑步' | '开始骑行', { kept = false } = {}) {
  const target = `/pages/sport/runStart?model=${model}&MusicListId=null`
  const { page, phone } = await visit(target, { signedIn: true, place: START, kept })
  const run = runner(page, phone)
  await phone.sees('暂停')
  return { page, phone, run }
}

const shownDistance = async (page: Page) => Number(await page.locator('.run-panel .distance').textContent())

test('a user starts a run in the sport tab, ends it and sees its result', async () => {
  const { page, phone } = await visit('/pages/sport/AIClass', { signedIn: true, place: START })
  const run = runner(page, phone)
  await phone.tap('跑步')
  await phone.tap('开始跑步')
  await phone.tap('确定')
  await phone.isOn('pages/sport/runStartAndroid')
  await phone.sees('暂停')
  await phone.back()
  await run(15)

  await phone.tap('地图')
  await phone.sees('公里(km)')
  await phone.back()
  await phone.tap('锁定')
  await phone.tap('长按解锁')
  await phone.misses('暂停')
  await phone.hold('长按解锁')
  // A screen reader can't hold a button: it clicks, and a question follows.
  await phone.tap('锁定')
  await page.getByRole('button', { name: '长按解锁' }).dispatchEvent('click', { detail: 1 })
  await page.getByRole('button', { name: '确定' }).tap()
  await phone.tap('暂停')
  await page.locator(':focus[aria-label=继续]').waitFor()
  // The run is saved, but no reply comes. The user doesn't want to wait any longer, and reloads the app.
  const saving = page.waitForRequest('**/Outdoor/saveHistory')
  await page.route('**/Outdoor/saveHistory', async route => void (await route.fetch()), { times: 1 })
  await phone.hold('长按结束')
  await saving
  await phone.reload()
  await phone.isOn('pages/sport/sportOver')
  await phone.sees('平均配速')
})

test('a user can resume a run that the servers refuse to save', async () => {
  const { page, phone, run } = await startWorkout('开始跑步')
  await run(6)
  await phone.tap('暂停')
  let saved = 0
  await page.route('**/Outdoor/saveHistory', async route => {
    if (!saved++) return route.fulfill({ json: { code: 0, msg: '配速异常', data: null } })
    await route.fetch()
    await route.abort()
  })
  await phone.hold('长按结束')
  await phone.sees('配速异常')
  await phone.tap('继续运动')
  await phone.sees('跑步中')
  await phone.hold('长按结束')
  await phone.isOn('pages/sport/sportOver')
  await phone.sees('平均配速')
  expect(saved).toBe(2)
})

test("a user's run loses no distance when the network is lost and the app reloads", async () => {
  const { page, phone, run } = await startWorkout('开始骑行', { kept: true })
  await run(2)
  await phone.isKept()
  await phone.loseNetwork()
  // Runs to a point and back. If only the last position was recorded, this would look like standing still.
  await run(10)
  await run(10, -1)
  await phone.sees('没有网络')
  expect(await shownDistance(page)).toBeLessThan(0.05)
  await phone.tap('暂停')
  await phone.reload()
  await phone.sees('继续')
  await phone.loseNetwork(false)
  await phone.tap('继续')
  await run(6)
  await expect.poll(() => shownDistance(page)).toBeGreaterThan(0.19)
  await phone.tap('暂停')
  await phone.hold('长按结束')
  await phone.isOn('pages/sport/sportOver')
})

test("a user's run is still recorded if the app reloads while its settings are open", async () => {
  const { page, phone, run } = await startWorkout('开始骑行', { kept: true })
  await run(2)
  await phone.isKept()
  await phone.tap('跑步设置')
  await phone.isOn('pages/sport/runSetting')
  await phone.reload()
  await phone.isOn('pages/sport/runSetting')
  await run(10)
  await run(10, -1)
  await phone.back()
  await expect.poll(() => shownDistance(page)).toBeGreaterThan(0.19)
})

test("a user's run that ends offline is saved with its whole distance once the network is back", async () => {
  const { page, phone, run } = await startWorkout('开始跑步')
  await run(2)
  await phone.loseNetwork()
  await run(20)
  await phone.tap('暂停')
  await phone.hold('长按结束')
  await phone.sees('有网络时会自动保存')
  await phone.isOn('pages/sport/AIClass')
  const saved = page.waitForRequest('**/Outdoor/saveHistory')
  await phone.loseNetwork(false)
  await phone.sees('保存成功')
  expect(Number(new URLSearchParams((await saved).postData()!).get('sports_num'))).toBeGreaterThan(0.15)
})

test.each([
  ['signs in', false],
  ['reloads the app and signs in', true],
])('a user whose session expires during a run %s at the end, and the whole run is saved', async (_, reloads) => {
  const { page, phone, run } = await startWorkout('开始骑行')
  await run(6)
  // Changes only requests that have a token. The servers take a request without a token for a guest's, not for one
  // whose session has expired.
  await page.route(/saveCoordinate|user\/index/, route => {
    const headers = route.request().headers()
    return route.continue({ headers: { ...headers, token: headers.token && 'lapsed' } })
  })
  await run(10)
  await phone.tap('暂停')
  await phone.hold('长按结束')
  await phone.isOn('pages/new-login/phoneLogin')
  await phone.tap('随便逛逛')
  await phone.tap('继续登录')

  await page.unrouteAll()
  // A phone may close the app while its user looks up the code in another one.
  if (reloads) await phone.reload()
  await phone.type('请输入手机号', '13800138000')
  await phone.tap('同意Quenlo体育')
  await phone.tap('获取验证码')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  await phone.isOn('pages/sport/sportOver')
  await expect.poll(() => page.locator('.distance .big').textContent()).toMatch(/0.1\d/)
})

test("a user who hasn't moved can resume or leave a run, but not save it", async () => {
  const { phone } = await visit('/pages/sport/setTarget', { signedIn: true, place: START })
  await phone.tap('自定义')
  await phone.type('请输入目标公里数', '5')
  await phone.tap('开始跑步')
  await phone.isOn('pages/sport/runStart')
  await phone.tap('暂停')
  await phone.hold('长按结束')
  await phone.tap('继续运动')
  await phone.misses('继续运动')
  await phone.hold('长按结束')
  await phone.tap('我要退出')
  await phone.isOn('pages/sport/AIClass')
})

test.each(['runStart', 'runStartAndroid'])(
  "a user's run begins at the first exact position, not at that of a phone mast: %s",
  async route => {
    const mast = { latitude: 31.3, longitude: 122.95, accuracy: 2000 }
    const { page, phone } = await visit(`/pages/sport/${route}?model=开始跑步&MusicListId=null`, {
      signedIn: true,
      place: mast,
    })
    await phone.sees('暂停')
    await phone.moveTo({ ...mast, longitude: 122.96 })
    await phone.sees('暂时不记录距离')
    const first = page.waitForRequest('**/saveCoordinate*')
    await phone.moveTo({ ...START, longitude: 122.901 })
    const sent = new URL((await first).url()).searchParams
    expect(sent.get('type')).toBe('bind')
    expect(Number(sent.get('lat'))).toBeCloseTo(START.latitude, 1)
    await phone.misses('暂时不记录距离')
    await phone.moveTo(mast)
    await phone.sees('暂时不记录距离')
  },
)

test('a user resumes and saves a run after a restart of the app', async () => {
  const { page: closed, phone: before } = await visit('/pages/sport/runStart?model=开始跑步&MusicListId=null', {
    signedIn: true,
    place: START,
  })
  await before.sees('暂停')
  await runner(closed, before)(20)
  const reached = await shownDistance(closed)
  expect(reached).toBeGreaterThan(0.05)
  await before.wait(4)
  await closed.close()

  // The servers measure only one workout at a time. This one interrupts the first.
  const other = await closed.context().newPage()
  const meanwhile = phoneOf(other, other.context())
  await other.goto(closed.url())
  await meanwhile.sees('上次的运动还没有结束')
  // The back key closes the question without an answer, so the app asks again.
  await other.keyboard.press('Escape')
  await meanwhile.tap('暂停')
  await meanwhile.hold('长按结束')
  await meanwhile.tap('我要退出')
  await meanwhile.isOn('pages/sport/AIClass')
  await other.close()

  const page = await closed.context().newPage()
  const phone = phoneOf(page, page.context())
  await page.goto(`${new URL(closed.url()).origin}/`)
  await phone.sees('上次的运动还没有结束')
  await phone.tap('继续运动')
  await phone.isOn('pages/sport/runStart')
  expect(await shownDistance(page)).toBeGreaterThanOrEqual(reached)
  await phone.tap('继续')
  await runner(page, phone)(10)
  await expect.poll(() => shownDistance(page)).toBeGreaterThan(reached + 0.04)
  await phone.tap('暂停')
  await phone.reload()
  await phone.hold('长按结束')
  await phone.isOn('pages/sport/sportOver')
  await phone.sees('平均配速')
  await page.goto(`${new URL(closed.url()).origin}/`)
  await phone.isOn('pages/index/index')
  await phone.wait(5)
  await phone.misses('上次的运动还没有结束')
})

test('a user who starts a run is warned if another tab is already recording a run', async () => {
  const { page, phone } = await visit('/pages/sport/runStart?model=开始跑步&MusicListId=null', {
    signedIn: true,
    place: START,
  })
  await phone.sees('暂停')
  await phone.wait(4)
  const other = await page.context().newPage()
  const second = phoneOf(other, other.context())
  await other.goto(page.url())
  await second.sees('还有一次运动正在记录')
  await second.tap('先不开始')
  await second.isOn('pages/index/index')
})
