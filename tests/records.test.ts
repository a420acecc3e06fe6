import { expect, test } from 'vitest'
import { visit } from './visit'

test('a run counts at once in the sums, the history and the statistics, and goes out as a poster', async () => {
  const { page, phone, send } = await visit('/pages/my/sportData', { signedIn: true })
  const runs = page.locator('.run-report small .n').filter({ visible: true })
  await runs.filter({ hasText: /\d/ }).waitFor()
  const before = Number(await runs.innerText())
  await send('/api/v1/Outdoor/saveHistory', {
    sports_name: '江边夜跑 42.20公里',
    plate_type: 2,
    sports_num: 42.2,
    sports_timenum: 14_400,
    sports_heats: 2400,
  })
  await phone.reload()
  await runs.filter({ hasText: String(before + 1) }).waitFor()
  await phone.sees('04:00:00')

  // The month's answer comes after somebody has gone back to the week.
  let answer = () => {}
  const held = new Promise<void>(resolve => (answer = resolve))
  await page.route('**/motionReport*', async route => {
    if (route.request().postData()?.includes('2')) await held
    await route.continue()
  })
  await phone.tap('月')
  await phone.tap('周')
  answer()
  await phone.sees('周统计')
  expect(await runs.innerText()).toBe(String(before + 1))

  await page.evaluate(() => (location.hash = '/pages/my/myinformation'))
  await phone.tap('运动历史记录')
  await phone.sees('江边夜跑 42.20公里')
  await phone.back()
  await phone.isOn('pages/my/myinformation')
  await phone.tap('分享')
  await phone.tap('动态')
  await phone.sees('发布成功')
})
