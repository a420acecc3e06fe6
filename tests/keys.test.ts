import { expect, test } from 'vitest'
import { visit } from './visit'

test('a user can open and fill in a form by keyboard', async () => {
  const { page, phone } = await visit('/pages/user/address/address', { signedIn: true })
  const focused = (role: 'heading' | 'button' | 'dialog', name: string) =>
    page.locator(':focus').and(page.getByRole(role, { name })).waitFor()
  await expect.poll(() => page.title()).toBe('收货地址')
  await page.getByRole('button', { name: '增加收货地址' }).press('Enter')
  await phone.isOn('pages/user/address/addressManage')
  await focused('heading', '新增地址')
  expect(await page.title()).toBe('新增地址')

  await page.getByRole('button', { name: '所在地区' }).press('Enter')
  const confirm = page.getByRole('dialog', { name: '选择地区' }).getByRole('button', { name: '确定' })
  // The tab key stops once at each wheel of the picker, and the arrow keys turn the wheel.
  await confirm.press('Tab')
  await page.keyboard.press('ArrowDown')
  await focused('button', '北京市')
  await page.locator(':focus[aria-pressed=true]').waitFor()
  await confirm.press('Enter')
  await focused('button', '所在地区 北京市')
  await page.getByRole('switch', { name: '设为默认' }).press('Space')
  await page.getByRole('switch', { name: '设为默认', checked: true }).waitFor()
  await page.getByRole('button', { name: '完成' }).press('Enter')
  // Many screen readers only announce what appears in a region that was there before.
  await page.locator('[role=status] > .toast', { hasText: '请填写' }).waitFor()
  await phone.back()
  await focused('button', '增加收货地址')

  await page.goto(page.url().replace(/#.*/, '#/pages/sport/sportsSquare'))
  await expect.poll(() => page.title()).toBe('约战广场')
  await page.getByRole('button', { name: '发起约战' }).press('Enter')
  await focused('dialog', '发起约战')
  // While the sheet is open, the page below it can't be reached.
  await page.locator('[inert]').getByText('我的约战').waitFor()
  await phone.back()
  await focused('button', '发起约战')

  await page.goto(page.url().replace(/#.*/, '#/pages/tabBar/index/index'))
  await page.getByRole('button', { name: '购物车' }).press('Enter')
  await focused('heading', '购物车')
})
