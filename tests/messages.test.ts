import { expect, test } from 'vitest'
import { people, sampleUsers } from '../server/data/people/people'
import { visit } from './visit'

test("a user's chat message arrives only once, although the reply gets lost and they resend it", async () => {
  const { page, phone } = await visit('/pages/index/getMsg', { signedIn: true })
  /** Returns what the servers reply to another user, who is found by nickname. */
  const asked = (name: string, path: string) => {
    const token = people.find(({ nickname }) => nickname === name)!.token
    return page.evaluate(async ([path, token]) => (await fetch(path, { headers: { token } })).text(), [path, token])
  }

  await phone.tap('系统通知')
  await phone.tap('同意')
  await phone.sees('已同意申请')
  expect(await asked('林小满', '/api/v1/Notification/systemList')).toContain('你已加入栖云山野')
  await phone.back()

  await phone.sees('2条未读')
  await phone.tap('早八跑团阿哲')
  await phone.sees('有新来的，慢慢跑。')
  // The server delivers the message, but its reply gets lost.
  await phone.loseReply('Information/send')
  await phone.type('请输入聊天内容', '来，带上水')
  await phone.tap('发送')
  await phone.tap('没有发出')
  await phone.tap('重新发送')
  await phone.misses('没有发出')
  expect((await asked('早八跑团阿哲', '/api/v1/Information/list?user_id=1')).split('来，带上水')).toHaveLength(2)
  await phone.back()
  await phone.misses('2条未读')
})

test("a user is told that a message to the shop wasn't sent, and can resend it", async () => {
  const { page, phone } = await visit('/pages/my/my', { signedIn: true })
  let isReached = false
  await page.routeWebSocket(/./, socket => void (isReached ? socket.connectToServer() : socket.close()))
  await phone.reload()
  await phone.tap('语音机器人')
  await phone.sees('有事随时找我')
  await phone.tap('表情')
  await phone.tap('[微笑]')
  await phone.tap('发送')
  await phone.wait(21)
  await phone.sees('没有发出')
  isReached = true
  await phone.reload()
  await phone.tap('没有发出')
  await phone.tap('重新发送')
  await phone.misses('没有发出')
  await phone.sees('这双偏大半码')
})

test("a user's message to the shop arrives only once, although the connection dies before the reply", async () => {
  const { page, phone, send } = await visit('/pages/my/my', { signedIn: true })
  let connections = 0
  /** Number of the connection that has died, or 0. Each page has its own connection. */
  let dead = 0
  await page.routeWebSocket(/./, socket => {
    const own = ++connections
    const shop = socket.connectToServer()
    shop.onMessage(text => {
      if (String(text).includes('taken')) dead ||= own
      // Drops all chat messages. The app would take one for the reply that it waits for, and not notice the dead
      // connection.
      if (own !== dead && !String(text).includes('"message"')) socket.send(text)
    })
  })
  await phone.reload()
  await phone.tap('语音机器人')
  await phone.sees('有事随时找我')
  await phone.type('请输入', '周六开门吗')
  await phone.tap('发送')
  await expect.poll(() => dead).toBeGreaterThan(0)
  // The app notices a dead connection when it sends something and gets no reply. It then opens a new one.
  await expect.poll(async () => (await phone.wait(12), connections)).toBeGreaterThan(dead)
  await phone.misses('正在发送')
  const said = await send('/api/fenwshop/chat/history', { to_id: sampleUsers.mu.id })
  expect((await said.text()).split('周六开门吗')).toHaveLength(2)
})

test('a user writes a second reply while the first is still being sent, and both arrive once', async () => {
  const { page, phone } = await visit('/pages/index/dynamic', { signedIn: true })
  const sent: unknown[] = []
  page.on('request', request => {
    if (request.url().endsWith('publishComment')) sent.push(Reflect.get(request.postDataJSON() as object, 'content'))
  })
  const letGo = await phone.holdBack('publishComment')
  const answer = page.locator('textarea')

  await phone.tap('回复评论')
  await answer.fill('早就醒了')
  // A tap beside the input closes it, but the text is kept.
  await page.locator('.interactions .avatar').first().tap()
  await answer.waitFor({ state: 'hidden' })
  await phone.tap('回复评论')
  await answer.press('Enter')
  await page.getByText('回复评论').nth(2).tap()
  await answer.fill('周日见')
  letGo()
  await phone.sees('回复成功')
  expect(await answer.inputValue()).toBe('周日见')
  await phone.loseReply('publishComment')
  await answer.press('Enter')
  await phone.sees('没有收到回复')
  await answer.press('Enter')
  await answer.waitFor({ state: 'hidden' })
  expect(sent).toEqual(['早就醒了', '周日见'])
})
