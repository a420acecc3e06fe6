import { expect, test } from 'vitest'
import { visit } from './visit'

test('a user joins a gym room with its password, and creates a room to invite friends to', async () => {
  const { page, phone } = await visit('/pages/gym/my_room', { signedIn: true })
  await phone.tap('创建或加入')
  await phone.tap('加入健身房')
  await phone.tap('七班加油')
  // The style of this page must win over the default style of pop-ups.
  expect(await page.locator('.room-password').evaluate(box => getComputedStyle(box).paddingTop)).toBe('24px')
  await phone.type('6位数字', '111111')
  await phone.tap('立即加入')
  await phone.sees('密码错误')
  await phone.type('6位数字', '135790')
  await phone.tap('立即加入')
  await phone.isOn('pages/gym/add_details')
  await phone.tap('立即加入')
  await phone.isOn('pages/gym/fitness_day_joined')
  await phone.sees('3人已加入')

  await phone.back()
  await phone.isOn('pages/gym/create_myroom')
  const fillIn = async () => {
    await phone.tap('创建健身房')
    await phone.type('请输入房间名称', '一&二#三%')
    await phone.type('选填，6位数字', '246801')
    await phone.tap('深蹲跳')
    await phone.tap('运动类型 数量')
    await page.locator('dialog').getByText('时间', { exact: true }).tap()
    await phone.sees('1分钟')
  }
  await fillIn()
  // The server creates the room, but its reply gets lost. If the user leaves and fills in the form again, there must be
  // no second room.
  await phone.loseReply('Gym/add')
  await phone.tap('立即创建')
  await phone.sees('没有收到回复')
  await phone.back()
  await fillIn()
  await phone.tap('立即创建')
  await phone.sees('创建成功')
  // The new room must also be there after a reload.
  await phone.reload()
  await phone.tap('立即邀请')
  await phone.isOn('pages/gym/share')
  await page.getByAltText('海报').waitFor()
  expect(page.url()).not.toContain('246801')

  // Once the user has left a room, the back key must not lead to it.
  await phone.back()
  await phone.back()
  await phone.tap('七班加油')
  await phone.isOn('pages/gym/fitness_day_joined')
  await phone.tap('返回')
  await phone.isOn('pages/gym/my_room')
  await phone.tap('七班加油')
  await phone.tap('退出健身房')
  await page.locator('dialog').getByText('删除', { exact: true }).tap()
  await phone.sees('退出成功')
  await phone.isOn('pages/gym/my_room')
  await phone.back()
  await phone.isOn('pages/index/index')
})
