import { expect, test } from 'vitest'
import { filmOfCode } from './film'
import { visit } from './visit'

const place = { latitude: 31.2, longitude: 122.9 }

test('a runner has a new pass soon after one got lost, shows it without a network, clocks in, and finds the violation that was reported', async () => {
  const { page, phone } = await visit('/pages/my/gameTong/oneGame', { signedIn: true, place, kept: true })
  const code = page.locator('.pass-card p b')
  await phone.sees('今日未打卡')
  await phone.sees('* * 禾')
  await phone.tap('确定')
  await expect.poll(() => code.textContent()).toMatch(/^\w{4,}$/)

  await phone.isKept()
  const first = await code.textContent()
  const busy = { json: { code: 0, msg: '系统繁忙，请稍后再试', data: null } }
  await page.route('**/pass_code/create', route => route.fulfill(busy), { times: 1 })
  await page.route('**/pass_code/create', route => route.abort(), { times: 1 })
  await phone.reload()
  await expect.poll(async () => (await phone.wait(1), code.textContent())).not.toBe(first)

  const shown = await code.textContent()
  await phone.loseNetwork()
  await phone.reload()
  await phone.sees('* * 禾')
  expect(await code.textContent()).toBe(shown)
  await phone.loseNetwork(false)
  await phone.reload()

  await phone.tap('健康打卡')
  await page.locator('.clock-days .due').tap()
  await phone.type('请输入体温', '36.8')
  // Midnight passes: it is said of the day that was tapped.
  const evening = Date.now()
  await page.clock.setSystemTime(evening + 24 * 3600_000)
  await phone.tap('提交')
  await phone.isOn('pages/my/gameTong/clock')
  await phone.sees('36.8℃')
  await page.clock.setSystemTime(evening)
  const refusal = { json: { code: 0, msg: '请先完成实名认证', data: null } }
  await page.route('**/pass_code/create', route => route.fulfill(refusal), { times: 1 })
  await phone.back()
  await phone.sees('今日已打卡')
  await phone.sees('请先完成实名认证')

  await phone.tap('检录')
  await phone.tap('违规举报')
  await phone.type('选手号码', 'A1188')
  await phone.tap('请选择')
  await phone.tap('抄近道')
  await phone.type('请输入违规详情', '在折返点前掉头')
  await phone.tap('添加照片或视频')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('图片')
  await (await chooser).setFiles({ name: 'turn.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await phone.hasSent()
  await phone.tap('确认提交')
  await phone.isOn('pages/my/contestantInfoDesk/reportRecord')
  await phone.tap('在折返点前掉头')
  await phone.isOn('pages/my/contestantInfoDesk/reportDetail')
  await phone.sees('抄近道')
})

test('the photo of a test report stays in its form while the servers are busy', async () => {
  const { page, phone } = await visit('/pages/my/gameTong/NAT', { signedIn: true, place })
  await phone.tap('上传72小时内核酸检测证明')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('上传图片/拍照')
  await (await chooser).setFiles({ name: 'report.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await phone.tap('请选择时间')
  await phone.tap('确定')
  const busy = { json: { code: 0, msg: '系统繁忙，请稍后再试', data: null } }
  await page.route('**/pass_acid/create', route => route.fulfill(busy), { times: 1 })
  await phone.tap('提交')
  await phone.sees('系统繁忙')
  await phone.tap('提交')
  await phone.isOn('pages/my/gameTong/NAT')
  await phone.sees('审核中')
})

test('a ticket is bound, though no reply came and the servers refuse to bind it again', async () => {
  const film = await filmOfCode('QL5-20319')
  const { page, phone } = await visit('/pages/my/gameTong/ticket', { signedIn: true, film })
  await phone.tap('绑定门票')
  await phone.tap('许志远')
  await page.route('**/pass_ticket/bind', async route => {
    await route.fetch()
    await route.abort()
  })
  await phone.tap('下一步')
  await phone.sees('网络连接失败')
  const refusal = { json: { code: 0, msg: '门票已绑定', data: null } }
  await page.route('**/pass_ticket/bind', route => route.fulfill(refusal))
  await phone.tap('下一步')
  await phone.sees('绑定成功')
})
