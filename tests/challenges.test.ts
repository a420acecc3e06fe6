import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { visit } from './visit'

test('a user posts a challenge although the reply gets lost, and another user accepts it', async () => {
  const { page, phone } = await visit('/pages/sport/sportsSquare', { signedIn: true })
  await phone.sees('半场三对三')
  await phone.tap('发起约战')
  await page.locator('.challenge-start').getByText('个人约战').tap()
  await phone.tap('选择场地')
  await phone.tap('鹭洲体育中心')
  await phone.tap('请选择约战结束时间')
  // Picks the next year, which the picker always offers. Late in the evening it offers no later hour, and on the last
  // day of a month no later day.
  const years = page.locator('dialog .van-picker-column').first()
  await years.locator('.van-picker-column__item--selected + li').tap()
  await page.locator('dialog').getByText('确定').tap()
  await phone.type('请输入约战主题', '江边夜跑对决')
  await phone.type('请输入约战介绍', '十公里')
  await phone.loseReply('personalEngagement')
  await phone.tap('立即发起')
  await phone.sees('没有收到回复')
  await phone.wait(5)
  await phone.tap('立即发起')
  await phone.isOn('pages/sport/sportsSquare')
  await phone.tap('江边夜跑对决')
  await phone.tap('申请出战')
  await phone.sees('本人不可申请本人约战')

  const other = await visit('/pages/sport/sportsSquare', { signedIn: sampleUsers.zhe })
  await other.phone.tap('江边夜跑对决')
  await other.phone.tap('申请出战')
  // The field already contains the user's own number, which they can change.
  const number = other.page.getByPlaceholder('请输入').first()
  await number.fill('')
  await other.phone.tap('完成')
  await other.phone.sees('请填写联系方式')
  await number.fill('13800138001')
  await other.phone.tap('完成')
  await other.phone.sees('对手信息')
  await phone.back()
  await phone.sees('查看详情')

  // Some servers send the phone numbers of both opponents to everybody. The app must not show them to other users.
  const third = await visit('/pages/sport/sportsSquare', { signedIn: sampleUsers.ke })
  await third.page.route('**/Engagement/personalDetail*', async route => {
    const body = (await (await route.fetch()).json()) as { data: object }
    await route.fulfill({ json: { ...body, data: { ...body.data, tel: '13800138000', opponent_tel: '13800138001' } } })
  })
  await third.phone.tap('江边夜跑对决')
  await third.phone.sees('对手信息')
  expect(await third.page.getByText('1380013800').count()).toBe(0)
})
