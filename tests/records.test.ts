import { expect, test } from 'vitest'
import { visit } from './visit'

test("a user's new run appears in the statistics and the history, and can be shared", async () => {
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

  // The reply for the month arrives only after the user has gone back to the week. The app must ignore it.
  const answer = await phone.holdBack('motionReport', asked => asked.includes('2'))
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

test("a user's favourite photo stays a favourite when it is removed from the album of a race", async () => {
  const { page, phone } = await visit('/pages/my/PhotoAlbum/my_photo', { signedIn: true })
  const counts = page.locator('.album-grid small')
  await phone.tap('初冬江岸10公里')
  await phone.tap('第1张')
  const button = (name: string) => page.getByRole('button', { name, exact: true })
  await phone.loseReply('collect_toggle')
  await button('收藏').tap()
  await phone.sees('网络连接失败')
  await button('收藏').tap()
  await phone.sees('图片收藏成功!')
  await button('删除').tap()
  await phone.tap('删除此照片')
  await phone.isOn('pages/my/PhotoAlbum/photo_detail')
  await phone.back()
  // Number of photos in each album: all photos, the user's favourites, and two events.
  await expect.poll(() => counts.allInnerTexts()).toEqual(['9', '3', '6', '2'])
})

test('a user with things in two lockers sees the codes of both', async () => {
  const { phone } = await visit('/pages/my/my', { signedIn: true })
  const lockers = ['237288', '230958'].map(password => ({ name: '东门', gred_num: '1号', load_time: '', password }))
  await phone.answer('User_Lattice/lockers', { data: [], lockers })
  await phone.tap('存储柜')
  for (const { password } of lockers) await phone.sees(password)
})

test("a user's daily check-in counts although the reply gets lost", async () => {
  const { page, phone } = await visit('/pages/signin/signin', { signedIn: true })
  await phone.loseReply('dosign')
  await page.locator('.sign').tap()
  await phone.sees('明天再来')
})
