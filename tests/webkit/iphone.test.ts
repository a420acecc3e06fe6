import { test } from 'vitest'
import { visit } from './visit'

test('a user signs in, and is still signed in after a reload', async () => {
  const { phone } = await visit()
  await phone.tap('获取验证码')
  await phone.sees('请阅读《用户协议》和《隐私政策》')
  // WebKit stretches this message over the whole screen if a style is missing. Other engines don't.
  await phone.comesTrue(`document.querySelector('.toast').offsetHeight < 100`)
  await phone.tap('同意Quenlo体育')
  await phone.type('请输入手机号', '13800138000')
  await phone.tap('获取验证码')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  await phone.isOn('pages/index/index')
  await phone.reload()
  await phone.isOn('pages/index/index')
})

test('a user switches tabs and opens pages, and can go back after a reload', async () => {
  const { phone } = await visit('', { signedIn: true })
  for (const [name, path] of [
    ['圈子', 'pages/social/social'],
    ['我的', 'pages/my/my'],
  ] as const) {
    await phone.tap(name)
    await phone.isOn(path)
  }
  await phone.tap('粉丝')
  await phone.tap('早八跑团阿哲')
  await phone.isOn('pages/my/page')
  await phone.reload()
  await phone.isOn('pages/my/page')
  await phone.back()
  await phone.isOn('pages/my/my')
})

test("a user can't end a run by accident with the back gesture", async () => {
  const { phone } = await visit('/pages/sport/AIClass', { signedIn: true })
  await phone.tap('跑步')
  await phone.tap('开始跑步')
  await phone.sees('暂停')
  await phone.misses('0.00')
  for (const _ of [1, 2]) {
    await phone.back()
    await phone.sees('暂停')
  }
  await phone.tap('暂停')
  await phone.hold('长按结束')
  await phone.isOn('pages/sport/sportOver')
})

test('a user can go back to the home tab from a web page inside the app', async () => {
  const { browser, phone } = await visit('/pages/my/help?id=3', { signedIn: true })
  await phone.isOn('pages/my/help')
  await phone.tap('帮助')
  await phone.back()
  await phone.isOn('pages/index/index')

  await phone.tap('栖云山晨间徒步')
  await phone.comesTrue(`frames[0]?.document.body?.innerText`)
  for (const query of ['?id=1', '?id=2']) {
    await browser.run('frames[0].location.search = arguments[0]', query)
    await phone.comesTrue(`frames[0].location.search === '${query}' && frames[0].document.readyState === 'complete'`)
  }
  await phone.tap('返回')
  await phone.comesTrue(`location.hash === '#/pages/index/index'`)
})

test('a user can see their poster in a private browser window', async () => {
  const { phone } = await visit('/pages/my/sharePosters', { signedIn: true })
  await phone.comesTrue(`document.querySelector('[alt=海报]')?.naturalWidth > 0`)
})
