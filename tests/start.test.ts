import { test } from 'vitest'
import { visit } from './visit'

test('a new user who opens a link gets to the sign-in page', async () => {
  const { phone } = await visit('/pages/my/my')
  await phone.isOn('pages/new-login/phoneLogin')
  const { phone: broken } = await visit('', { storage: { lifeData: '{"vuex_token":' } })
  await broken.isOn('pages/new-login/phoneLogin')
})

test('a user who opens a page by a link can go back to the home tab', async () => {
  const { phone } = await visit('/pages/my/help?id=3', { signedIn: true })
  await phone.isOn('pages/my/help')
  await phone.back()
  await phone.isOn('pages/index/index')
  const { phone: lost } = await visit('/pages/no/where', { signedIn: true })
  await lost.isOn('pages/index/index')
})

test('a user who reloads the app three pages deep stays there, and can go back page by page', async () => {
  const { phone } = await visit()
  await phone.tap('密码登录')
  await phone.isOn('pages/new-login/login')
  await phone.tap('忘记密码')
  await phone.isOn('pages/new-login/forgotPass')
  await phone.reload()
  await phone.isOn('pages/new-login/forgotPass')
  await phone.back()
  await phone.isOn('pages/new-login/login')
  await phone.back()
  await phone.isOn('pages/new-login/phoneLogin')
})

test('a user can switch tabs and start a run offline', async () => {
  const { phone } = await visit('', { signedIn: true, kept: true })
  await phone.sees('排行榜')
  await phone.isKept()
  await phone.loseNetwork()
  await phone.tap('圈子')
  await phone.sees('没有加载出来')
  await phone.loseNetwork(false)
  await phone.sees('早八跑团阿哲')
  await phone.isKept('/static/sport/stopButton.png')
  await phone.loseNetwork()
  await phone.tap('去运动')
  await phone.tap('跑步')
  await phone.tap('开始跑步')
  await phone.tap('确定')
  await phone.sees('暂停')
})

test("a user who hasn't reloaded the app since an update can still open other pages", async () => {
  const { page, phone } = await visit('/pages/my/help', { signedIn: true, kept: false })
  await phone.isOn('pages/my/help')
  // As after a release: the files of the older app are gone, and the start page names newer ones.
  await page.route(/assets\/about-/, route => route.abort())
  await page.route(/assets\/newer-/, route => route.fulfill({ body: '' }))
  await page.route(/\/$/, async route => {
    if (!route.request().isNavigationRequest()) return route.fulfill({ body: '<script src="/assets/newer-1.js">' })
    await page.unroute(/assets\/about-/)
    return route.continue()
  })
  await page.evaluate(() => (location.hash = '#/pages/my/about'))
  await phone.sees('版本号')
  await phone.back()
  await phone.isOn('pages/my/help')
})

test('a user can retry if a script of the app arrives incomplete', async () => {
  const { page, phone } = await visit('', { signedIn: true })
  const cutOnce = (file: RegExp, share: number) =>
    page.route(
      file,
      async route => {
        const script = await (await route.fetch()).text()
        await route.fulfill({ contentType: 'text/javascript', body: script.slice(0, script.length * share) })
      },
      { times: 1 },
    )
  await phone.isOn('pages/index/index')
  await cutOnce(/assets\/index-.*js/, 0)
  await phone.reload()
  await phone.wait(10)
  await phone.tap('重试')
  await phone.isOn('pages/index/index')

  await cutOnce(/assets\/about-.*js/, 0.5)
  await page.evaluate(() => (location.hash = '#/pages/my/about'))
  await phone.sees('页面没有打开')
  await phone.tap('重试')
  await phone.sees('版本号')
})
