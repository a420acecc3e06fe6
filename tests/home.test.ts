import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { visit } from './visit'

test('a user is asked about an unfinished walk, and can save or resume it', async () => {
  const { page, phone } = await visit('/pages/select/select', { signedIn: true })
  await phone.answer('api/v2/Outdoor/saveCoordinate', { data: { time: 900, step: 1200, walk_type: '', match_id: 7 } })
  await phone.tap('首页')
  await phone.sees('上次的健步走还没有结束')
  // The back key only closes the question: the walk isn't ended, and the app asks again when it starts next time.
  await page.keyboard.press('Escape')
  await phone.misses('上次的健步走还没有结束')
  const closed = page.waitForRequest('**/api/v2/Outdoor/saveHistory')
  await phone.answer('api/v2/Outdoor/saveHistory', { data: {} })
  await phone.reload()
  await phone.tap('保存')
  expect((await closed).postData()).toContain('time=900&step=1200')

  await phone.reload()
  await phone.sees('上次的健步走还没有结束')
  await phone.tap('接着走')
  await phone.isOn('pages/onlineMarathon/walkAndroid')
  expect(page.url()).toContain('matchId=7')
  await phone.sees('1200')
  await phone.back()
  await phone.tap('离开')
  await phone.isOn('pages/index/index')
  // Runners are checking in for a race now. The notice about it must not cover the question about the walk.
  await phone.answer('addons/match/Player/matchInfo', { data: { match_id: 3, game_status: 1 } })
  await phone.reload()
  await phone.sees('上次的运动还没有结束')
  await phone.tap('继续运动')
  await phone.isOn('pages/onlineMarathon/walkAndroid')
})

test('a runner is notified of a race in progress until they turn the reminder off', async () => {
  const { page, phone } = await visit()
  await phone.answer('addons/match/Player/matchInfo', { data: { match_id: 3, game_status: 3 } })
  // A guest signs in while the home tab is open. The race must then be announced.
  await phone.tap('随便逛逛')
  await phone.tap('赛事通')
  await phone.isOn('pages/new-login/phoneLogin')
  await phone.tap('同意Quenlo体育')
  await phone.tap('微信登录')
  await phone.tap('同意：已绑定手机号的账号')
  await phone.sees('你有正在进行的赛事')
  await phone.tap('不再提醒')
  await phone.tap('取消')
  await phone.isOn('pages/index/index')
  await phone.reload()
  await phone.tap('不再提醒')
  await phone.tap('确定')
  await phone.isOn('pages/my/contestantInfoDesk/playerService')

  await phone.back()
  await phone.isOn('pages/index/index')
  const asked = page.waitForResponse('**/matchInfo*')
  await phone.reload()
  await asked
  await phone.tap('赛事通')
  await phone.isOn('pages/my/gameTong/oneGame')
})

test('a runner is no longer reminded of a race once the race is over', async () => {
  const { page, phone } = await visit('/pages/select/select', { signedIn: true, storage: { modelTip: '2' } })
  const race = (game_status: number) =>
    phone.answer('addons/match/Player/matchInfo', { data: { match_id: 3, game_status } })
  const notice = page.locator('[data-page="pages/index/raceNotice"]')
  await race(1)
  await phone.answer('api/v2/Outdoor/saveCoordinate', { data: { time: 900, step: 1200, walk_type: '', match_id: 7 } })
  const asked = page.waitForResponse('**/api/v2/Outdoor/saveCoordinate*')
  await phone.tap('首页')
  await phone.sees('你有正在检录的赛事')
  await asked
  await phone.tap('不再提醒')
  // The app stays open overnight, and the race ends. The notice about it must disappear.
  await race(4)
  await page.clock.fastForward('24:00:00')
  await notice.waitFor({ state: 'detached' })
  await phone.sees('上次的健步走还没有结束')
})

test("a web page inside the app can start payments and open pages, but not change the user's session", async () => {
  const { page, phone } = await visit('', { signedIn: true })
  const web = page.frameLocator('iframe')
  // The banners move by themselves.
  await page.getByAltText('栖云山晨间徒步').waitFor()
  await phone.wait(5)
  await page.locator('.banner li:nth-child(2).now').waitFor()
  await page.getByAltText('栖云山晨间徒步').tap()
  // A double tap must open only one payment.
  await web.getByText('为步道认种一棵树').evaluate((button: HTMLElement) => (button.click(), button.click()))
  await phone.tap('支付成功')
  await web.getByText('谢谢你，树苗已经记在你名下').waitFor()
  await phone.misses('支付成功')

  const say = (...list: object[]) => web.locator('body').evaluate((_, list) => parent.postMessage(list, '*'), list)
  const before = await page.evaluate(() => localStorage.lifeData)
  await say(
    { action: 'toSport', storage: { lifeData: 'mine', modelGoalNum: 30 }, url: '/pages/select/newList' },
    { action: 'navigateBack' },
  )
  await phone.isOn('pages/select/newList')
  expect(await page.evaluate(() => [localStorage.lifeData, localStorage.modelGoalNum])).toEqual([before, '30'])
  // Messages of the web page are ignored while another page covers it.
  await say({ action: 'navigateBack' })
  await phone.sees('冬季半马备赛')
  await phone.back()

  // The web page can switch to the whole screen. The back key ends that.
  await say({ action: 'navigateTo', url: './noHealdWebview' })
  await phone.isOn('pages/webview/noHealdWebview')
  await page.frameLocator('[data-page="pages/webview/noHealdWebview"] iframe').getByText('谢谢你').waitFor()
  await phone.back()

  // The web page has opened another page of its own. Closing it must still lead back to the app.
  await web.locator('body').evaluate(() => (location.search = '?id=1'))
  await web.getByText('冬季半程马拉松').waitFor()
  await web.getByText('知道了').tap()
  await phone.isOn('pages/index/index')

  await phone.loseNetwork()
  await page.getByAltText('栖云山晨间徒步').tap()
  await phone.sees('没有网络，内容没有加载出来')
  await phone.loseNetwork(false)
  await web.getByText('为步道认种一棵树').waitFor()
  await phone.back()
  await phone.tap('查看更多')
  await phone.isOn('pages/index/list')
  await phone.back()
  await phone.isOn('pages/index/index')
})

test('a guest who signs in from a web page inside the app is signed in on that page, too', async () => {
  const { page, phone } = await visit()
  const web = page.frameLocator('iframe')
  await phone.tap('随便逛逛')
  await page.getByAltText('栖云山晨间徒步').tap()
  await web
    .locator('body')
    .evaluate(() => parent.postMessage([{ action: 'navigateTo', url: '/pages/new-login/login' }], '*'))
  await phone.type('请输入手机号', sampleUsers.he.mobile)
  await phone.type('输入密码', '123456')
  await phone.tap('同意Quenlo体育')
  await page.keyboard.press('Enter')
  await phone.isOn('pages/webview/webview')
  await web.getByText('为步道认种一棵树').tap()
  await phone.tap('支付成功')
  await web.getByText('谢谢你，树苗已经记在你名下').waitFor()
  // When the user opens the web page again, it still knows what they have bought.
  await web.getByText('知道了').tap()
  await page.getByAltText('栖云山晨间徒步').tap()
  await web.getByText('谢谢你，树苗已经记在你名下').waitFor()
})

test("a web page of another site can't start payments or workouts inside the app, nor store data", async () => {
  const { page, phone } = await visit('/pages/select/select', { signedIn: true })
  await page.route('https://foreign.example/**', route =>
    route.fulfill({
      contentType: 'text/html',
      body: `<p>foreign</p><script>
        addEventListener('message', ({ data }) => document.body.append(data.msgFromUniapp.type))
        parent.postMessage([{ action: 'evensPay', data: { data: 'order' } }], '*')
      </script>`,
    }),
  )
  const banner = { title: '别处', cover: '/uploads/night-run.png', islink: '1', link_type: 1 }
  await phone.answer('banner/list', { data: [{ ...banner, url: 'https://foreign.example/' }] })
  await phone.tap('首页')
  await page.getByAltText('别处').first().tap()
  const web = page.frameLocator('iframe')
  await web.getByText('payTypeNo').waitFor()
  await phone.tap('分享')
  await phone.sees('此活动暂不可分享')

  const toSport = (url: string) =>
    web.locator('body').evaluate((_, url) => {
      parent.postMessage([{ action: 'toSport', storage: { modelGoalNum: 30 }, url }], '*')
    }, url)
  await toSport('../sport/runStart?model=开始跑步')
  await phone.wait(1)
  await toSport('/pages/select/newList')
  await phone.sees('冬季半马备赛')
  await phone.back()
  await phone.isOn('pages/webview/webview')
  expect(await page.evaluate(() => localStorage.modelGoalNum)).toBeUndefined()
})
