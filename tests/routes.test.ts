import { expect, test } from 'vitest'
import { visit } from './visit'

const place = { latitude: 31.2, longitude: 122.9, accuracy: 8 }

test('a user finds a route, follows it and rates it', async () => {
  const { page, phone } = await visit('/pages/SportsRoute/index', { signedIn: true, place })
  await phone.tap('搜索线路')
  await phone.type('请输入搜索关键字', '晨跑')
  await page.keyboard.press('Enter')
  await phone.tap('鸢江北岸晨跑线')
  await phone.tap('沿路线开始运动')
  await phone.tap('徒步')
  await phone.sees('徒步中')
  const underway = page.waitForResponse('**/saveCoordinate*')
  await phone.moveTo(place)
  await underway
  for (let { longitude } = place; longitude < 122.901; longitude += 0.0001) {
    await phone.moveTo({ ...place, longitude })
    await phone.wait(1)
  }
  await phone.tap('暂停')
  await phone.hold('长按结束')

  await phone.isOn('pages/SportsRoute/sportend')
  const judged = page.waitForRequest('**/evaluate*')
  for (const star of ['路线难度3星', '路线难度1星', '路线难度1星', '评分4星']) await phone.tap(star)
  await page.getByRole('button', { name: '评价', exact: true }).tap()
  expect((await judged).url()).toContain('slid=1&sportstype=2&difficulty=0&score=4')
  await phone.reload()
  await phone.sees('平均配速')
  await phone.misses('评价路线')
  await phone.back()
  await phone.isOn('pages/SportsRoute/detailsNvue')
})

test('a user can resend a comment on a route after an error, and the comment appears only once', async () => {
  const { page, phone } = await visit('/pages/SportsRoute/discuss?id=4', { signedIn: true })
  const said = () => page.getByRole('article').filter({ hasText: '逆风也能骑' }).count()
  await phone.sees('逆时针骑，最后五公里顺风。')
  await phone.answer('discussAdd', { msg: '请稍后再说', data: 0 })
  await phone.type('说点什么吧！', '逆风也能骑')
  await phone.tap('发布')
  await phone.sees('请稍后再说')

  await page.unrouteAll()
  // The servers store the comment, but their reply gets lost.
  await phone.loseReply('discussAdd')
  await phone.tap('发布')
  await phone.sees('没有收到回复')
  await page.unrouteAll()
  await phone.tap('发布')
  await phone.sees('发布成功')
  await expect.poll(said).toBe(1)

  await phone.tap('回复')
  await phone.type('说点什么吧!', '周六一起')
  await phone.tap('发布')
  await phone.sees('周六一起')
  await phone.back()
  await phone.sees('许青禾: 周六一起')
})
