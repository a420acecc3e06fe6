import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { eventOf } from '../server/data/events/events'
import { visit } from './visit'

const buttonsOf = (page: Page) => (name: string) =>
  page.getByRole('button', { name, exact: true }).and(page.locator(':not([inert] *)'))

test('a user enters a race with a single order, despite a lost reply and a failed payment', async () => {
  const { page, phone } = await visit('', { signedIn: true })
  await page.getByAltText('全城赛事').tap()
  const button = buttonsOf(page)
  const orders: string[] = []
  page.on('request', request => void orders.push(...(/order\/(create|pay)$/.exec(request.url())?.slice(1) ?? [])))

  // A month without a year is refused, but it stays chosen, so that the user only has to add the year.
  await phone.tap('时间')
  await page.getByRole('radio', { name: '5月', exact: true }).tap()
  await phone.tap('确定')
  await phone.sees('请选择年份')
  await phone.tap('时间')
  await page.getByRole('radio', { name: '5月', exact: true, checked: true }).waitFor()
  await phone.tap('重置')
  await phone.tap('确定')

  await phone.tap('类型')
  await phone.tap('骑行')
  await phone.tap('确定')
  await phone.misses('冬季半程马拉松')
  await phone.tap('东屿环岛骑行')
  // This match has only one group and one pack, so the user needn't choose them.
  await button('报名').tap()

  await phone.tap('+添加报名信息')
  const fill = (label: string, text: string) => page.getByLabel(label, { exact: true }).fill(text)
  async function pick(label: string, choice: string) {
    await page.getByLabel(label, { exact: true }).tap()
    await page.locator('dialog').getByText(choice, { exact: true }).first().tap()
    await page.locator('dialog').waitFor({ state: 'detached' })
  }
  await fill('姓名', '许青禾')
  await pick('性别', '女')
  await pick('国籍/地区', '确定')
  await pick('证件类型', '身份证')
  await fill('证件号码', '470102199804')
  await page.getByLabel('证件号码', { exact: true }).blur()
  await phone.sees('证件号输入错误')
  await fill('证件号码', '470102199804121147')
  await phone.sees('1998-04-12')
  await fill('邮箱', 'qinghe@example.com')
  await pick('血型', 'AB型')
  await pick('现居地', '确定')
  await fill('详细地址', '望潮街道1号')
  await pick('衣服尺寸', 'M')
  await fill('紧急联系人', '陈哲')
  await fill('联系人电话', '13800138001')
  await button('提交').tap()
  await phone.sees('请上传图片')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('上传图片')
  const buffer = await page.screenshot()
  await (await chooser).setFiles({ name: 'report.png', mimeType: 'image/png', buffer })
  // Waits until all lines of the form are complete, and the picture is uploaded.
  await page.locator('.form-progress .done').nth(14).waitFor()
  await phone.reload()
  await button('提交').tap()

  await phone.sees('13800138000')
  await button('提交报名').tap()
  await phone.tap('确定')
  await phone.tap('我已阅读并同意')
  await button('提交报名').tap()
  // The servers create the order, but their reply gets lost.
  await phone.loseReply('order/create')
  await button('下一步').tap()
  await phone.sees('没有收到回复')
  await button('下一步').tap()
  await phone.tap('支付失败')
  await page.locator('dialog').getByText('确定').tap()
  await page.locator('.order', { hasText: '东屿环岛骑行' }).getByText('待支付').waitFor()
  await phone.back()

  // If the user closes the sheet before the servers reply, no payment opens.
  const answer = await phone.holdBack('order/pay')
  await button('提交报名').tap()
  const asked = page.waitForRequest('**/order/pay')
  await button('下一步').tap()
  await phone.tap('再付一次')
  await asked
  await phone.back()
  await phone.misses('选择报名卡')
  const answered = page.waitForResponse('**/order/pay')
  answer()
  await answered

  await button('提交报名').tap()
  await button('下一步').dblclick()
  await phone.tap('支付成功')
  await page.locator('.order', { hasText: '东屿环岛骑行' }).getByText('待抽签').waitFor()
  expect(orders).toEqual(['create', 'pay', 'pay', 'pay'])
  await phone.back()
  await phone.sees('已报名')
})

test('a user enters a free race that requires a verified name', async () => {
  const { page, phone, send } = await visit('/pages/game/game_detail?id=2', { signedIn: true })
  const button = buttonsOf(page)
  const keep = (certificates_type: string, certificates_number: string) =>
    send('/addons/match/sign_up/create', {
      name: '许青禾',
      phone: '13800138000',
      certificates_type,
      certificates_number,
    })
  await keep('身份证', '47010219980412114')
  await phone.tap('评论')
  await phone.tap('展开1条回复')
  await page.locator('.comment .comment').getByLabel('回复').tap()
  await page.getByLabel('评论内容').fill('我走得更慢')
  await phone.tap('发送')
  await phone.sees('回复成功')
  await phone.sees('回复 山野小叶')
  await phone.back()

  await phone.tap('公开组')
  await phone.tap('号码布')
  await page.route('**/match/info*', async route => {
    const body = (await (await route.fetch()).json()) as { data: object }
    await route.fulfill({ json: { ...body, data: { ...body.data, is_cert: 1 } } })
  })
  await button('报名').tap()
  await phone.sees('《参赛声明》')
  // As if another tab had opened another match: both store the terms under the same key.
  await page.evaluate(() => localStorage.setItem('takeMatch', '"别的赛事"'))
  await phone.tap('《参赛声明》')
  await phone.sees('本人身体健康')
  await phone.back()
  await phone.tap('我已阅读并同意')
  await button('提交报名').tap()
  await phone.sees('证件号输入错误')
  await phone.isOn('pages/sign/addSignCard')
  await keep('护照', 'E12345678')
  await phone.back()
  const prove = await phone.answer('api/face/info', { data: [] })
  await button('报名').tap()
  await phone.sees('去认证')
  await prove()

  // The user submits before the app knows that their name is verified. It must wait for the reply, and not ask for a
  // verification.
  await phone.tap('我已阅读并同意')
  await button('提交报名').tap()
  await phone.sees('选择报名卡')
  const answer = await phone.holdBack('api/face/info')
  await phone.reload()
  await phone.tap('我已阅读并同意')
  await phone.misses('支付方式')
  await button('提交报名').tap()
  answer()
  await phone.sees('选择报名卡')
  await page.route('**/api/face/info', route => route.fulfill({ json: { code: 1, msg: '', data: [] } }), { times: 1 })
  await button('下一步').tap()
  await phone.isOn('pages/my/realName')
  await phone.back()
  await phone.misses('去认证')
  // If the servers are too busy to confirm the verified name, the user must not be sent to the verification again.
  await phone.refuse('api/face/info', '系统繁忙')
  await button('下一步').tap()
  await phone.sees('系统繁忙')
  await button('下一步').tap()
  await phone.tap('鸢江环湖夜跑')
  await phone.sees('报名成功')
  expect(await page.locator('[data-page="pages/my/order/order_detail"]').getByText('退还').count()).toBe(0)
})

test('a user enters two friends with the same name into an event, one after the other', async () => {
  const [group] = eventOf(5).groups
  const { page, phone, send } = await visit(
    `/pages/index/signup?project_id=5&ps_id=${group!.id}&m_id=${group!.packs[0]!.id}`,
    {
      signedIn: true,
    },
  )
  const button = buttonsOf(page)
  await phone.tap('国家与地区')
  await phone.tap('确定')
  await phone.type('证件号码', '47010219980412114')
  await button('添  加').tap()
  await phone.sees('请填写姓名')
  await phone.sees('身份证号码输入错误')
  await send('/addons/miniform/Players/add', { mp_name: '陈哲' })
  await page.evaluate(() => (location.hash = location.hash.replace('index/signup', 'pay/pay')))
  await button('参赛选手').tap()
  await page.getByRole('radio', { name: '陈哲' }).first().tap()
  // The price has gone up since the page was loaded. The user must confirm the new one.
  await page.route('**/goodsDetails?*', async route => {
    await route.fulfill({ json: { ...(await (await route.fetch()).json()), price: '99.00' } })
  })
  await button('提交报名').tap()
  await phone.sees('价格有变化，请确认后再提交')
  await phone.sees('99.00')
  const asked = page.waitForRequest('**/postForm')
  await button('提交报名').tap()
  expect((await asked).postDataJSON()).toMatchObject({ mPlayers_id: 2 })
  await phone.tap('支付成功')
  await phone.isOn('pages/my/myapply')
  await phone.back()
  // One of the friends is entered now. The other one, who has the same name, can still be entered.
  await phone.sees('已付款')
  await phone.tap('参赛选手')
  await page.getByRole('radio', { name: '陈哲' }).last().tap()
  await button('提交报名').tap()
  await phone.tap('支付成功')
  await phone.isOn('pages/my/myapply')
  await page.locator('.order', { hasText: '已报名' }).nth(1).waitFor()
})
