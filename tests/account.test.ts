import { expect, test } from 'vitest'
import { people, sampleUsers } from '../server/data/people/people'
import { phoneOf } from './phone'
import { visit } from './visit'

type Visit = Awaited<ReturnType<typeof visit>>

async function signIn({ page, phone }: Pick<Visit, 'page' | 'phone'>, account: string, password: string) {
  await phone.tap('密码登录')
  await phone.type('请输入手机号', account)
  await phone.type('输入密码', password)
  await phone.tap('同意Quenlo体育')
  await page.keyboard.press('Enter')
}

test('a user changes their mobile number and password, and signs in with the new ones', async () => {
  const { phone } = await visit('/pages/my/accountSettings', { signedIn: sampleUsers.lu })
  await phone.tap('手机(+86-13800138008)')
  await phone.tap('发送验证码')
  await phone.sees('发送成功')
  await phone.type('请输入验证码', '1111')
  await phone.tap('下一步')
  await phone.sees('验证码错误')
  await phone.type('请输入验证码', '2468')
  await phone.tap('下一步')

  // A number that belongs to another account is refused.
  await phone.type('请输入手机号码', '13800138000')
  await phone.tap('发送验证码')
  await phone.sees('该手机号已被其他账号使用')
  await phone.type('请输入手机号码', '13912340008')
  await phone.tap('发送验证码')
  await phone.sees('发送成功')
  await phone.type('请输入验证码', '2468')
  await phone.loseReply('setReplaceMobileBinding')
  await phone.tap('确定')
  await phone.sees('没有收到回复')
  await phone.tap('确定')
  await phone.sees('绑定成功')
  await phone.wait(2)
  await phone.sees('手机(+86-13912340008)')

  await phone.tap('修改密码')
  await phone.tap('发送验证码')
  await phone.type('请输入新密码', 'swim-6am')
  await phone.type('请再次输入新密码', 'swim-7am')
  await phone.type('请输入验证码', '2468')
  await phone.tap('确定')
  await phone.sees('密码输入不一致')
  await phone.type('请再次输入新密码', 'swim-6am')
  await phone.tap('确定')
  await phone.sees('修改密码成功')
  await phone.wait(3)
  await phone.isOn('pages/my/accountSettings')

  const other = await visit()
  await signIn(other, '13912340008', 'swim-6am')
  await other.phone.isOn('pages/index/index')
})

test("a user's unsent run stays on the phone when they sign out, but their shopping cart doesn't", async () => {
  const { qing } = sampleUsers
  const run = { id: 1, owner: qing.id, match_id: '14', catetype: 0, distance: 5, time: 1800, ended: 2 }
  const fix = { latitude: 31.2, longitude: 122.9, time: 1, at: 1 }
  const { page, phone } = await visit('/pages/my/personalSetting', {
    signedIn: true,
    storage: {
      marathonOnlineData: JSON.stringify([run]),
      'originalArray:1:0': JSON.stringify([fix, { ...fix, longitude: 122.95 }]),
      isRealName: 'true',
      [`fenwshop:cart:${qing.id}`]: '[]',
    },
  })
  await phone.sees('退出登录')
  await page.route('**/saveCoordinateHistory*', route => route.abort())
  await phone.tap('退出登录')
  await page.locator('dialog').getByText('退出', { exact: true }).tap()
  await phone.sees('有运动记录还没有上传')
  await phone.tap('仍要退出')
  await phone.sees('您已成功的退出了当前账号')
  await phone.isOn('pages/new-login/phoneLogin')
  const kept = await page.evaluate(() => Object.keys(localStorage))
  expect(kept).toContain('marathonOnlineData')
  expect(kept).not.toContain(`fenwshop:cart:${qing.id}`)
  expect(kept).not.toContain('isRealName')
  // `lifeData` also holds settings of the app, which may be stored again later. Only the user's data must be gone.
  expect(await page.evaluate(() => String(localStorage.lifeData))).not.toMatch(/vuex_(token|user)/)
  await phone.tap('随便逛逛')
  await phone.isOn('pages/index/index')
  await page.locator('.message-bell:not(.dot)').waitFor()
})

test("a user's draft is removed from the phone if another user signs in after the session has expired", async () => {
  const { ke, gu } = sampleUsers
  const { page, phone } = await visit('/pages/my/opinion', { signedIn: ke })
  await phone.type('请输入', '我住望潮街道')

  // In a second tab the session ends, and somebody else signs in.
  const tab = await page.context().newPage()
  const other = phoneOf(tab, page.context())
  await other.refuse('thirdBindingDetail', '请登录', 401)
  await tab.goto(page.url().replace(/#.*/, '#/pages/my/accountSettings'))
  await other.isOn('pages/new-login/phoneLogin')
  await signIn({ page: tab, phone: other }, gu.mobile, '123456')
  await page.locator('textarea').waitFor({ state: 'detached' })
  await phone.reload()
  await page.locator('[data-page]').first().waitFor()
  const kept = await page.evaluate(() => JSON.stringify([{ ...localStorage }, { ...sessionStorage }]))
  for (const word of ['望潮街道', ke.mobile]) expect(kept).not.toContain(word)
})

test.each([
  ['the same user', '微信登录', sampleUsers.ke, 'pages/my/opinion'],
  ['another user', 'QQ登录', sampleUsers.he, 'pages/index/index'],
])('after an expired session, %s finds only their own cart and draft', async (_, appButton, { mobile }, path) => {
  const cart = `fenwshop:cart:${sampleUsers.ke.id}`
  const storage = { [cart]: JSON.stringify([{ goods_id: 1, title: '跑鞋' }]) }
  const { page, phone } = await visit('/pages/my/opinion', { signedIn: sampleUsers.ke, storage })
  await phone.type('请输入文字', '江边的灯坏了')
  await phone.refuse('Feedback/subsave', '请登录', 401)
  await phone.tap('提交')
  await phone.wait(1)
  await phone.tap('同意Quenlo体育')
  await phone.tap(appButton)
  await phone.tap('同意：没有绑定手机号的账号')
  await phone.type('请输入手机号', mobile)
  await phone.tap('获取验证码')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  await page.locator('dialog').getByText('确定').tap()
  await phone.isOn(path)
  const isTheirs = mobile === sampleUsers.ke.mobile
  expect(await page.evaluate(key => key in localStorage, cart)).toBe(isTheirs)
  expect(await page.getByPlaceholder('请输入文字').count()).toBe(Number(isTheirs))
})

test('a user unlinks QQ from their account, although the reply gets lost', async () => {
  const { page, phone } = await visit('/pages/my/accountSettings', { signedIn: people[1] })
  const release = async (name: string) => {
    await page.locator('.cell', { hasText: name }).tap()
    await page.getByRole('button', { name: '是', exact: true }).tap()
  }
  await release('微信')
  await phone.sees('解绑成功')
  await phone.wait(5)
  await phone.loseReply('setUnbound')
  await release('QQ')
  await page.locator('.cell', { hasText: /^QQ\s*绑定/ }).waitFor()
})

test("a user who has deleted their account can't sign in again, and their profile is gone", async () => {
  const { man } = sampleUsers
  const { phone: friend } = await visit(`/pages/my/page?id=${man.id}`, { signedIn: true })
  await friend.sees('慢慢跑，跑很久')

  const { page, phone } = await visit('/pages/my/accountSettings', { signedIn: man })
  await phone.tap('注销账号')
  await page.getByRole('button', { name: '确认注销' }).tap()
  await phone.sees('验证码：2468')
  await phone.tap('重发短信验证码')
  await phone.sees('发送太频繁 请稍后再试')
  await phone.type('4位数字', '1357')
  await phone.tap('确定')
  await phone.sees('验证码不正确')

  await phone.loseReply('cancellationNumber')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  await phone.sees('网络连接失败')
  const answer = await phone.holdBack('cancellationNumber')
  await phone.tap('确定')
  // The user opens another page before the reply arrives. The sign-in page must then replace it.
  await phone.back()
  await phone.tap('《注销协议》')
  answer()
  await phone.sees('重新登录可以看到账号是否已注销')
  await phone.isOn('pages/new-login/phoneLogin')
  await phone.misses('注销协议')
  const kept = await page.evaluate(() => JSON.stringify(localStorage))
  for (const word of [man.token, man.mobile]) expect(kept).not.toContain(word)

  await friend.reload()
  await friend.sees('用户不存在')
  const again = await visit()
  await signIn(again, man.mobile, '123456')
  await again.phone.sees('账号或密码不正确')
})
