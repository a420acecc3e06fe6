import type { Route } from 'playwright-core'
import { expect, test } from 'vitest'
import { visit } from './visit'

test('a user is asked for a mobile number, then a verified name, before race day services open', async () => {
  const { page, phone } = await visit('/pages/select/select', { signedIn: true })
  const bind = (mobile: string) =>
    page.evaluate(mobile => {
      const life = JSON.parse(localStorage.lifeData) as { vuex_user: { mobile: string } }
      life.vuex_user.mobile = mobile
      localStorage.lifeData = JSON.stringify(life)
    }, mobile)
  await phone.answer('isRealname', { code: 0, msg: '未实名认证' })
  const enter = await phone.answer('Player/matchInfo', { code: 0, msg: '您未参加过比赛' })
  await phone.isOn('pages/select/select')
  await bind('')
  await phone.reload()
  await phone.tap('我的')
  await phone.tap('赛事通')
  await phone.sees('请先前往实名认证')
  await phone.tap('取消')
  for (const name of ['选手服务台', '工作台']) {
    await phone.tap(name)
    await phone.sees('请先前往绑定手机号')
    await phone.tap('取消')
  }

  await bind('13800138000')
  await phone.reload()
  await phone.tap('选手服务台')
  await phone.sees('请先前往实名认证')
  await phone.tap('取消')
  // Runners who entered with a passport don't need a verified name.
  await enter()
  await phone.tap('选手服务台')
  await phone.isOn('pages/my/contestantInfoDesk/playerService')
  await phone.back()
  // Staff who are registered with a passport don't need a verified name.
  await phone.answer('jurisdiction', { code: '1', msg: '' })
  await phone.tap('工作台')
  await phone.isOn('pages/my/workbench/workbench')
  await phone.back()
  await phone.answer('jurisdiction', { code: 0, msg: '您不是本场工作人员' })
  await phone.tap('工作台')
  await phone.tap('确定')
  await phone.isOn('pages/my/realName')
  // The user's name is verified now, so the app must no longer ask for the verification.
  await phone.answer('isRealname', { code: 1, msg: '已实名认证' })
  const heard = page.waitForResponse('**/isRealname')
  await phone.back()
  await heard
  await phone.answer('jurisdiction', { code: 0, msg: '您不是本场工作人员' })
  await phone.tap('工作台')
  await phone.sees('您不是本场工作人员')
  await phone.answer('jurisdiction', { code: '1', msg: '' })
  await phone.tap('工作台')
  await phone.isOn('pages/my/workbench/workbench')
})

test('a user who unfollows another user sees the change in the feed, too', async () => {
  const { page, phone } = await visit('/pages/my/my', { signedIn: true })
  await phone.tap('粉丝')
  const row = page.locator('.people-list .cell', { hasText: '早八跑团阿哲' })
  await row.getByText('关注', { exact: true }).tap()
  await row.getByText('已关注').waitFor()
  await row.getByText('早八跑团阿哲').tap()
  await phone.isOn('pages/my/page')
  await phone.tap('已关注')
  await phone.misses('已关注')
  await phone.tap('更多')
  await phone.tap('拉黑')
  await phone.tap('确认拉黑')
  await phone.tap('私信')
  await phone.sees('已拉黑，无法私信')
  await phone.tap('更多')
  await phone.tap('取消拉黑')
  await phone.tap('确认')
  await phone.sees('已取消拉黑')

  // The profile has replaced the list of followers, so the back key leads to the page before the list.
  await phone.back()
  await phone.isOn('pages/my/my')
  await phone.tap('圈子')
  const post = page.locator('.post', { hasText: '早八跑团阿哲' }).first()
  expect(await post.locator('.pill').innerText()).toBe('关注')
})

test('a user can unfollow a person whom they have followed for the second time', async () => {
  const { page, phone } = await visit('/pages/index/attention?id=0', { signedIn: true })
  await page.locator('.people-list .cell').nth(8).locator('button').first().tap()
  await phone.isOn('pages/my/page')
  const tap = async () => {
    const answer = page.waitForResponse(/Followfans/)
    await page.locator('.follow').tap()
    await answer
  }
  await tap()
  await tap()
  await phone.reload()
  await phone.sees('已关注')
  await tap()
  await phone.reload()
  await phone.sees('私信')
  expect(await page.locator('.follow').innerText()).toBe('关注')
})

test("a user's choice of the district they represent is saved, unless the servers refuse it", async () => {
  const { page, phone } = await visit('/pages/my/my', { signedIn: true })
  let sent = ''
  const refuse = (route: Route) => {
    sent = decodeURIComponent(route.request().postData() ?? '')
    return route.fulfill({ json: { code: 0, msg: '本月已修改过', data: null } })
  }
  await page.route('**/User/profile', refuse, { times: 1 })
  await phone.tap('代表区域')
  await phone.tap('确定')
  await phone.tap('白鹭街道')
  await phone.sees('本月已修改过')
  // The other fields of the profile are sent, too, as a server may replace all of it with what it gets.
  expect(sent).toContain('许青禾')
  await phone.tap('代表区域')
  await phone.tap('确定')
  await phone.tap('白鹭街道')
  await phone.sees('鹭洲区-白鹭街道')
  await phone.reload()
  await phone.sees('鹭洲区-白鹭街道')
})

test('a user sees no made-up figures after a malformed reply, and can retry', async () => {
  const { page, phone } = await visit('/pages/select/select', { signedIn: true })
  const mend = await phone.answer('Home/index', { data: [] })
  await phone.answer('config/health', { data: { height: null } })
  await phone.tap('我的')
  await phone.sees('没有找到这里的内容')
  expect(await page.locator('.counts').innerText()).not.toMatch(/\d/)
  expect(await page.getByText('健康数据').innerText()).not.toMatch(/\d/)
  await mend()
  await phone.tap('重试')
  await phone.sees('12 奖章')
})

test('a user can resend an edited address that the servers refused', async () => {
  const { page, phone } = await visit('/pages/user/address/address', { signedIn: true })
  await phone.tap('编辑')
  await phone.type('姓名', '林满满')
  await phone.reload()
  await phone.answer('address/address', { success: false, msg: '系统繁忙' })
  await phone.tap('完成')
  await phone.sees('系统繁忙')
  await page.unrouteAll()
  await phone.tap('完成')
  await phone.sees('地址修改成功')
  await phone.sees('林满满')
})
