import { expect, test } from 'vitest'
import { visit } from './visit'

const UNREADABLE_PHOTO = { name: 'run.heic', mimeType: 'image/heic', buffer: Buffer.from('no browser reads this') }

test('a user publishes a post, likes it, comments on it, and deletes it from all lists', async () => {
  const { page, phone } = await visit('/pages/my/page?id=1', { signedIn: true })
  await phone.sees('全部动态')
  await page.evaluate(() => (location.hash = '/pages/social/social'))
  await phone.tap('发布动态')
  // The text ends with a blank, as many keyboards add one after a word. Servers remove it.
  await phone.type('动态内容', '江边的灯都亮了 ')
  await phone.tap('选择图片/视频')
  const chooser = page.waitForEvent('filechooser')
  await page.locator('dialog').getByText('图片', { exact: true }).tap()
  const picture = { name: 'run.png', mimeType: 'image/png', buffer: await page.screenshot() }
  await (await chooser).setFiles([UNREADABLE_PHOTO, picture])
  await phone.sees('打不开 HEIC 格式的照片')
  await phone.hasSent()
  await phone.loseReply('Community/dyNamic')
  await page.getByText('发布', { exact: true }).tap()
  await phone.sees('没有收到回复')
  await phone.reload()
  await page.getByText('发布', { exact: true }).tap()

  const post = page.locator('.post', { hasText: '江边的灯都亮了' })
  await post.waitFor()
  expect(await post.count()).toBe(1)
  await phone.tap('江边的灯都亮了')
  await phone.isOn('pages/social/detail')
  await phone.tap('点赞')
  await phone.sees('1人赞过')
  await phone.type('留下自己的足迹', '自己先来一句 ')
  await phone.loseReply('publishComment')
  await phone.tap('发送')
  await phone.sees('没有收到回复')
  await phone.reload()
  await phone.tap('发送')
  await expect.poll(() => page.getByPlaceholder('留下自己的足迹').inputValue()).toBe('')
  await phone.back()
  expect(await post.locator('footer').innerText()).toMatch(/^1\s+1$/)

  await post.getByText('许青禾').tap()
  await phone.tap('江边的灯都亮了')
  await phone.refuse('Miniform/del', '系统繁忙，请稍后再试')
  for (const answer of ['系统繁忙', '删除成功']) {
    await phone.tap('更多')
    await phone.tap('删除动态')
    await phone.tap('确定')
    await phone.sees(answer)
  }
  await phone.isOn('pages/my/page')
  await phone.misses('江边的灯都亮了')
  await phone.back()
  await phone.isOn('pages/social/social')
  await phone.misses('江边的灯都亮了')
})

test('a user who posts from far down the feed sees the new post at the top', async () => {
  const { page, phone } = await visit('/pages/my/my', { signedIn: true })
  const feed = Array.from({ length: 40 }, (_, at) => ({ id: 999 - at, user_id: 2, dynamic: `第${at + 1}条` }))
  await page.route('**/dynamicList*', route => {
    const end = Number(new URL(route.request().url()).searchParams.get('page')) * 10
    return route.fulfill({ json: { code: 1, data: { data: feed.slice(end - 10, end), last_page: 4 } } })
  })
  await phone.tap('圈子')
  for (const row of [10, 20, 30, 40]) await page.getByText(`第${row}条`).scrollIntoViewIfNeeded()
  await phone.tap('发布动态')
  await phone.type('动态内容', '江边的灯都亮了')
  feed.unshift({ id: 1000, user_id: 1, dynamic: '江边的灯都亮了' })
  await page.getByText('发布', { exact: true }).tap()
  await phone.isOn('pages/social/social')
  await phone.sees('江边的灯都亮了')
})

test("a user's reply is attached to the chosen comment, or to the post if they deselect the comment", async () => {
  const { page, phone } = await visit('/pages/social/detail?id=23', { signedIn: true })
  const sent: unknown[] = []
  page.on('request', request => request.url().endsWith('publishComment') && sent.push(request.postDataJSON()))
  const thread = page.locator('.comment', { has: page.locator('.comment') }).first()
  await thread.scrollIntoViewIfNeeded()
  await thread.locator('.comment').getByLabel('回复').first().tap()
  await phone.raiseKeyboard()
  const { y, height } = (await page.getByLabel('评论内容').boundingBox())!
  expect(y + height).toBeLessThan(812 - 320)
  await phone.type('评论内容', '带上我')
  await phone.loseReply('publishComment')
  await phone.tap('发送')
  await phone.sees('没有收到回复')
  const toast = (await page.locator('[role=status] > .toast').boundingBox())!
  expect(toast.y + toast.height).toBeLessThan(812 - 320)
  await phone.reload()
  await phone.tap('发送')
  await thread.getByText('带上我').waitFor()
  expect(sent.length).toBe(1)

  await thread.getByLabel('回复').first().tap()
  await phone.tap('动态详情')
  await phone.type('留下自己的足迹', '早点睡')
  await page.keyboard.press('Enter')
  await phone.sees('早点睡')
  const [answer, comment] = sent as { pid: number; flag: number }[]
  expect(answer!.pid).toBeGreaterThan(answer!.flag)
  expect(comment).toMatchObject({ pid: 0, flag: 0, content: '早点睡' })
})

test("a user's like, unfollow or report isn't shown as done if the request fails", async () => {
  const { page, phone } = await visit('/pages/social/social', { signedIn: true })
  await phone.refuse('communityLike', '点赞太频繁')
  await phone.refuse('Followfans/delOters', '暂时不能取消关注')
  const post = page.locator('.post', { hasText: '林小满' })
  const shown = () => post.innerText()
  await post.waitFor()
  const before = await shown()
  await post.getByLabel('点赞').tap()
  await phone.sees('点赞太频繁')
  await post.getByText('已关注').tap()
  await phone.sees('暂时不能取消关注')
  expect(await shown()).toBe(before)

  // The network of a hotel may reply to any request with a web page of its own.
  await page.route('**/report_news', route => route.fulfill({ body: '<html>' }))
  await post.getByLabel('评论').tap()
  await phone.tap('更多')
  await phone.tap('举报动态')
  await phone.tap('打小广告')
  await phone.type('填写举报理由详情可更快完成举报审核', '卖鞋的')
  await phone.tap('提交')
  await phone.sees('网络请求错误！')
})

test('a user can tap malicious and broken links in posts and articles, and none of them runs a script', async () => {
  const { page, phone } = await visit('/pages/my/my', { signedIn: true })
  const post = { user_id: 2, nickname: '陌生人', images: [], likes: 0, melikes: 2, comment: 0, meit: 0 }
  const rows = [
    { ...post, id: 901, urltype: 2, dynamic: '五公里', image: 'javascript:parent.hacked=1' },
    { ...post, id: 902, urltype: 3, dynamic: '坏的链接', extend: '%7B"path":' },
    { ...post, id: 903, urltype: 3, dynamic: '坏的网页', extend: '{"path":"javascript:parent.hacked=1"}' },
  ]
  await page.route('**/dynamicList*', route =>
    route.fulfill({ json: { code: 1, msg: '', data: { data: rows, last_page: 1 } } }),
  )
  await phone.tap('圈子')
  for (const words of ['完成五公里', '坏的网页']) {
    await phone.tap(words)
    await phone.sees('这个网页打不开')
    await phone.back()
    await phone.isOn('pages/social/social')
  }
  await phone.tap('坏的链接')
  await phone.isOn('pages/social/social')
  expect(await page.evaluate(() => 'hacked' in window)).toBe(false)

  const content = '<img src="/uploads/night-run.png" usemap="#m"><map name="m"><area href="/elsewhere"></map>'
  await page.route('**/newsDetail*', route => route.fulfill({ json: { code: 1, data: { title: '地图', content } } }))
  await page.evaluate(() => (location.hash = '/pages/select/selectdetails?id=1'))
  await page.locator('area').dispatchEvent('click')
  await phone.sees('无法打开这个链接')
})
