import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { visit } from './visit'

type Phone = Awaited<ReturnType<typeof visit>>['phone']

async function askForCode(phone: Phone, number: string) {
  await phone.type('请输入手机号', number)
  await phone.tap('获取验证码')
  await phone.sees(`已发送4位验证码至 ${number}`)
}

async function enterCode(phone: Phone, code = '2468') {
  await phone.type('4位数字', code)
  await phone.tap('确定')
}

/**
 * Reloads the app. Each open page then finds the values of its address in `handed`, too. Only another page can pass
 * them there, a link can't.
 */
async function handOver(page: Page) {
  await page.addInitScript(() => {
    const pages = JSON.parse((sessionStorage['page-stack'] as string | undefined) ?? '[]') as Record<string, object>[]
    for (const page of pages) page.handed = page.query!
    sessionStorage['page-stack'] = JSON.stringify(pages)
  })
  await page.reload()
}

test('a new user signs in with a code, and can skip the profile form with the back key', async () => {
  const { phone } = await visit()
  await phone.tap('获取验证码')
  await phone.sees('请阅读《用户协议》和《隐私政策》')
  await phone.tap('同意Quenlo体育')
  await askForCode(phone, '13912345678')
  await phone.sees('验证码：2468')
  await enterCode(phone, '13')
  await phone.sees('验证码不正确')
  await enterCode(phone)
  await phone.sees('下次再说')
  await phone.back()
  await phone.isOn('pages/index/index')
  await phone.reload()
  await phone.isOn('pages/index/index')
})

test('a guest has to sign up to save a workout, and then returns to its result', async () => {
  const { page, phone } = await visit('/pages/sport/finish?accomplish=true&name=深蹲&num=10&time=01:00&kcal=5')
  await phone.sees('恭喜你完成了')
  await handOver(page)
  await phone.isOn('pages/new-login/phoneLogin')
  await phone.tap('同意Quenlo体育')
  await askForCode(phone, '13912345670')
  await enterCode(phone)
  await phone.tap('下次再说')
  await phone.isOn('pages/sport/finish')
})

test('a user can still sign in after several failed attempts', async () => {
  const { page, phone } = await visit()
  await phone.tap('同意Quenlo体育')
  await askForCode(phone, '13800138000')

  await phone.loseNetwork()
  await enterCode(phone)
  await phone.sees('网络连接失败')
  await phone.loseNetwork(false)

  await page.route(
    '**/login/mobilelogin',
    route => route.fulfill({ json: { code: 1, msg: '账号已停用', data: null } }),
    {
      times: 1,
    },
  )
  await phone.tap('确定')
  await phone.sees('账号已停用')

  for (const no of ['系统繁忙，请稍后再试', '验证码不正确']) {
    await phone.refuse('login/mobilelogin', no)
    await phone.tap('确定')
    await phone.sees(no)
  }

  await phone.loseReply('login/mobilelogin')
  await phone.tap('确定')
  await phone.sees('网络连接失败')
  await phone.tap('确定')
  await phone.sees('这个验证码可能已经用掉了')
  await phone.wait(65)
  await phone.tap('重发短信验证码')
  await phone.sees('验证码：2468')
  await enterCode(phone)
  await phone.isOn('pages/index/index')
  await expect.poll(() => page.locator('[data-page]').count()).toBe(1)
})

test("a user's sign-in continues after a reload, although the servers are slow and a reply gets lost", async () => {
  const { phone } = await visit()
  await phone.tap('同意Quenlo体育')
  await askForCode(phone, '13800138000')
  const answer = await phone.holdBack('user/index')
  await enterCode(phone)
  await phone.sees('正在登录…')
  await phone.loseReply('user/index')
  await phone.reload()
  await phone.sees('正在登录…')
  await phone.wait(3)
  answer()
  await phone.isOn('pages/index/index')
})

test('a user who signs in with WeChat can merge that account into their existing account', async () => {
  const { page, phone } = await visit()
  await phone.tap('同意Quenlo体育')
  await phone.tap('微信登录')
  await phone.tap('同意：没有绑定手机号的账号')
  await phone.isOn('pages/new-login/phoneBind')

  await askForCode(phone, '13800138004')
  await enterCode(phone)
  await phone.sees('你已有账号，是否绑定已有账号?')
  await phone.tap('取消')
  await phone.isOn('pages/new-login/phoneBind')
  await phone.tap('获取验证码')
  await enterCode(phone)
  await phone.sees('你已有账号，是否绑定已有账号?')
  // This result was stored offline for the account without a mobile number. It must be sent although that account is
  // merged into another.
  await page.evaluate(() => {
    const { vuex_user } = JSON.parse(localStorage.lifeData as string) as { vuex_user: { id: number } }
    const told = { km: '1.00', time: '600', power: '70' }
    localStorage.results = JSON.stringify([{ time: 1, owner: vuex_user.id, purpose: 'treadmill', told }])
  })
  const arrived = page.waitForResponse('**/saveTreadmill')
  await page.locator('dialog').getByText('确定').tap()
  await phone.isOn('pages/index/index')
  await arrived
})

test('a user who signs in with Apple and adds a mobile number gets to the home page', async () => {
  const { phone } = await visit('', { iphone: true })
  await phone.tap('同意Quenlo体育')
  await phone.tap('Apple登录')
  await phone.tap('同意：没有绑定手机号的账号')
  await phone.isOn('pages/new-login/phoneBindApple')
  await askForCode(phone, '13912345679')
  await phone.loseReply('bindingPhone')
  await enterCode(phone)
  await phone.sees('网络连接失败')
  await phone.tap('确定')
  await phone.isOn('pages/index/index')
})

test('a user can reset a forgotten password without losing the draft of a form', async () => {
  const { page, phone } = await visit('/pages/my/opinion', { signedIn: sampleUsers.ye })
  await phone.type('请输入文字', '江边的灯坏了')
  await phone.refuse('Feedback/subsave', '请登录', 401)
  await phone.tap('提交')
  await phone.wait(1)
  await phone.tap('密码登录')
  await phone.tap('忘记密码')
  await phone.isOn('pages/new-login/forgotPass')
  await askForCode(phone, '13800138003')
  await enterCode(phone)
  await phone.type('请输入不低于6位密码', 'abcdef')
  await phone.type('请确认密码', 'abcdef')
  await phone.tap('确定')
  await phone.isOn('pages/new-login/phoneLogin')

  await phone.tap('密码登录')
  await phone.type('请输入手机号', '13800138003')
  await phone.type('输入密码', 'abcdef')
  await phone.tap('同意Quenlo体育')
  await page.keyboard.press('Enter')
  await phone.isOn('pages/my/opinion')
  expect(await page.getByPlaceholder('请输入文字').inputValue()).toBe('江边的灯坏了')

  const { page: linked } = await visit('/pages/new-login/resetPass?mobile=13800138003&session_key=secret')
  await linked.waitForURL(url => url.hash === '#/pages/new-login/resetPass')
})

test('a user who leaves the sign-in before the reply arrives stays a guest', async () => {
  const { page, phone } = await visit()
  await phone.tap('同意Quenlo体育')
  await askForCode(phone, '13800138000')
  const answer = await phone.holdBack('login/mobilelogin')
  await enterCode(phone)
  await phone.back()
  await phone.isOn('pages/new-login/phoneLogin')
  await phone.tap('随便逛逛')
  await phone.isOn('pages/index/index')
  const heard = page.waitForResponse('**/login/mobilelogin')
  answer()
  await heard
  await phone.wait(2)
  await phone.isOn('pages/index/index')
  expect(await page.evaluate(() => localStorage.lifeData as string)).toContain('"vuex_token":""')
})

test('a user who registers by e-mail can use the app without adding a mobile number', async () => {
  const register = async (phone: Phone) => {
    await phone.tap('同意Quenlo体育')
    await phone.tap('邮箱登录')
    await phone.tap('邮箱注册')
    await phone.type('请输入邮箱账号', 'runner@example.com')
    await phone.tap('获取验证码')
    await enterCode(phone)
    await phone.isOn('pages/new-login/phoneBind')
  }
  const { page, phone } = await visit()
  await register(phone)

  const lifeData = await page.evaluate(() => localStorage.lifeData as string)
  // The back key must not lead to the form for a code that is already used.
  await phone.back()
  await phone.isOn('pages/index/index')

  // The same phone on another day. The user opens the app by a bookmark.
  const { page: start, phone: later } = await visit('/pages/index/index', { storage: { lifeData } })
  await later.tap('跳过')
  await later.isOn('pages/index/index')
  // The user has chosen to add no mobile number, so the app must not ask for it again.
  const { page: home, phone: next } = await visit('', { storage: await start.evaluate(() => ({ ...localStorage })) })
  await next.isOn('pages/index/index')
  // The e-mail address is the user's only way to sign in, so they can't remove it.
  await home.evaluate(() => (location.hash = '/pages/my/accountSettings'))
  await next.tap('解除绑定')
  await next.sees('请先绑定手机号，否则将无法登录')

  // The user registers the same e-mail address once more, on another phone.
  const { phone: other } = await visit()
  await register(other)
  await other.type('请输入手机号', '+86 139 1234 5671')
  await other.tap('获取验证码')
  await other.sees('已发送4位验证码至 13912345671')
  await enterCode(other)
  await other.tap('下次再说')
  await other.isOn('pages/index/index')
})
