import { expect, test } from 'vitest'
import { visit } from './visit'

const START = { latitude: 31.2034, longitude: 122.9047, accuracy: 8 }

test('a walk counts steps, is over only when the servers have it, and stands in the totals', async () => {
  const { page, phone } = await visit('/pages/sport/sport?foot=1', { signedIn: true, place: START })
  await phone.sees('今日步数')
  await phone.tap('开始')
  await phone.sees('暂停')
  await phone.walk(1500)
  await phone.wait(60)
  await phone.reload()
  await phone.sees('暂停')
  await phone.walk(500)
  await phone.sees('1.30')

  const sent: unknown[] = []
  await page.route('**/endWalkTest', async route => {
    sent.push(route.request().postDataJSON())
    if (sent.length === 1) return route.fulfill({ json: { code: 0, msg: '服务器开小差了', data: null } })
    await route.fetch()
    await route.abort()
  })
  await phone.hold('长按结束', 1.1)
  await phone.sees('服务器开小差了')
  await phone.hold('长按结束', 1.1)
  await phone.sees('没有收到回复')
  await phone.hold('长按结束', 1.1)
  await phone.isOn('pages/sport/results')
  expect(sent).toHaveLength(2)
  expect(sent[1]).toMatchObject({ distance: '1.30', steps: '2000', consume: '91' })
  await phone.back()
  await phone.sees('2000')
})

test('from the check-in over the start into a marathon, and out of it once the servers agree', async () => {
  const { page, phone } = await visit('/pages/sport/sport', { signedIn: true, place: START })
  await phone.tap('马拉松')
  await phone.tap('检录')
  await phone.sees('距离比赛开始')
  // Whoever leaves is not called to the start.
  await phone.back()
  await phone.wait(90)
  await phone.isOn('pages/sport/sport')
  await phone.tap('开始')
  await phone.sees('距离比赛开始')
  await phone.wait(62)
  await phone.isOn('pages/sport/marathonRun')

  const time = () => page.locator('.marathon-run dd').nth(1).textContent()
  await expect.poll(time).not.toBe('00:00:00')
  await page.route('**/endMarathon', route => route.fulfill({ json: { code: 0, msg: '系统繁忙', data: null } }), {
    times: 1,
  })
  await phone.tap('退 赛')
  await phone.sees('距离未达一公里')
  await phone.tap('确定')
  await phone.sees('系统繁忙')
  const before = await time()
  await phone.wait(5)
  expect(await time()).not.toBe(before)
  await phone.tap('退 赛')
  await phone.tap('确定')
  await phone.sees('已退赛')
  const end = await time()
  await phone.wait(5)
  expect(await time()).toBe(end)
})

test('a run on the treadmill that the servers refuse is kept, and shared once it is saved', async () => {
  const { page, phone } = await visit('/pages/sport/AIClass', { signedIn: true, place: START })
  await page.getByRole('tab', { name: '跑步' }).tap()
  await phone.tap('跑步机')
  await phone.tap('开始跑步')
  await phone.sees('手机放置建议')
  await phone.walk(1000)
  await phone.sees('0.65')
  await phone.back()
  await phone.tap('暂停')
  await phone.reload()
  await page.route('**/saveTreadmill', route => route.fulfill({ json: { code: 0, msg: '系统繁忙', data: null } }), {
    times: 1,
  })
  await phone.hold('长按结束')
  await phone.sees('系统繁忙')
  await phone.tap('再试一次')
  await phone.sees('平均步频')
  await phone.sees('45.50')
  await phone.tap('分享')
  await phone.tap('圈子')
  await phone.sees('发布成功')
  await phone.tap('圈子')
  await phone.sees('只能分享一次哟~')
})
