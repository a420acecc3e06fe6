import { expect, test } from 'vitest'
import { visit } from './visit'

const place = { latitude: 31.2, longitude: 122.9, accuracy: 8 }

test('a user starts a workout with the goal and the song list that they have chosen', async () => {
  const { page, phone } = await visit('/pages/sport/AIClass', { signedIn: true, place })
  await phone.tap('徒步')
  await phone.tap('跑步音乐')
  await phone.tap('使用歌单')
  await phone.misses('正在使用')

  await phone.tap('目标')
  await phone.tap('开始徒步')
  await phone.sees('请设置一项目标')
  await phone.tap('自定义')
  await phone.type('请输入目标公里数', '1200')
  await phone.sees('距离过远,请重新设定')
  await phone.type('请输入目标公里数', '5')
  await phone.tap('开始徒步')
  await phone.isOn('/pages/sport/runStart')
  await phone.sees('徒步中')
  await phone.sees('清晨 170 步频')
  expect(await page.locator('.goal-line').textContent()).toContain('目标5公里')
})

test("a user's choice of a voice for workouts is still set after a reload", async () => {
  const { page, phone } = await visit('/pages/sport/runSetting', { signedIn: true })
  await phone.tap('语音类型')
  const spoken = page.waitForResponse(/createVoice/)
  await phone.tap('度丫丫')
  expect((await spoken).request().postData()).toContain('per=4')
  await phone.tap('语音提示')
  await phone.reload()
  await phone.sees('度丫丫')
  expect(await page.getByRole('switch').getAttribute('aria-checked')).toBe('false')
})

test('a user shares a workout in the feed, and publishes its track as a route only once', async () => {
  const { page, phone } = await visit('/pages/index/index', { signedIn: true })
  // Workouts have random ids, so the id has to be read from the server's list.
  const id = await page.evaluate(async () => {
    const { vuex_token: token } = JSON.parse(localStorage.lifeData) as { vuex_token: string }
    const reply = await fetch('/api/v1/my/Mysport/myRecode?page=1', { headers: { token } })
    return /"id":"?(\d+)[^}]*10\.14公里/.exec(await reply.text())?.[1]
  })
  await page.evaluate(id => (location.hash = `/pages/sport/sportOver?id=${id}&type=2&title=户外跑步 10.14公里`), id)
  await phone.sees('10.14')
  await phone.answer('Community/dyNamic', { code: 1, msg: '已发到圈子' })
  const posted = page.waitForRequest('**/Community/dyNamic')
  await phone.tap('分享')
  await phone.tap('圈子')
  expect((await posted).postDataJSON()).toEqual({
    content: "户外跑步 10.14公里/00:58:42/5'47''",
    image: expect.stringMatching(new RegExp(`^http.*/share/outdoor/index.html#/\\?id=${id}$`)) as string,
    urltype: '2',
  })
  await phone.sees('已发到圈子')
  await phone.tap('取消')

  const sent: string[] = []
  page.on('request', request => request.url().endsWith('saveLine') && sent.push(request.postData() ?? ''))
  await phone.tap('上传')
  await phone.type('请输入', '江边十公里')
  await phone.tap('确认上传')
  await phone.sees('线路难度不得为空!')
  await page.getByRole('radio').nth(2).tap()
  await page.getByRole('button', { name: '确认上传' }).dblclick()
  await phone.isOn('/pages/index/index')
  expect(sent).toEqual([expect.stringContaining('difficulty=3')])
})
