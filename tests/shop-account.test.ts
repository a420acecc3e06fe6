import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { visit } from './visit'

test('a buyer asks a shop about goods in a chat, and the seller replies from another phone', async () => {
  const { page, phone: buyer } = await visit('/pages/product/goods?id=1', { signedIn: true })
  const { phone: shop } = await visit('/pages/notice/notice', { signedIn: sampleUsers.mu })
  await shop.sees('没有未读消息')

  await page.getByRole('button', { name: '客服', exact: true }).tap()
  await buyer.tap('更多方式')
  await buyer.tap('商品')
  await buyer.tap('发送商品')
  await buyer.type('请输入', '<b>宽脚</b>能穿吗 [3号楼]')
  await buyer.tap('发送')

  await shop.sees('2条 未读消息')
  await shop.tap('<b>宽脚</b>能穿吗 [3号楼]')
  await shop.sees('鸢江缓震跑鞋')
  await shop.type('请输入', '能，选大半码[赞]')
  await shop.tap('发送')
  await buyer.sees('能，选大半码')

  // Messages that were read must not count as unread again.
  await shop.back()
  await shop.sees('没有未读消息')
  await shop.reload()
  await shop.sees('能，选大半码')
  await shop.sees('没有未读消息')
})

test('a guest signs in to write to support, and gets an answer', async () => {
  const { phone } = await visit('/pages/user/help')
  await phone.tap('在线客服')
  await phone.tap('去登录')
  await phone.wait(1)
  await phone.tap('同意Quenlo体育')
  await phone.type('请输入手机号', sampleUsers.qing.mobile)
  await phone.tap('获取验证码')
  await phone.type('4位数字', '2468')
  await phone.tap('确定')
  await phone.tap('怎么退货？')
  await phone.sees('签收后七天内')
})

test("a user's offline question to support is sent once there is a connection, and gets a reply", async () => {
  const { page, phone } = await visit('/pages/user/service', { signedIn: true })
  let isReached = false
  await page.routeWebSocket(/./, socket => void (isReached ? socket.connectToServer() : socket.close()))
  await phone.reload()
  await phone.type('请输入', '怎么退货？')
  await phone.tap('发送')
  await phone.sees('正在发送')
  isReached = true
  await phone.wait(31)
  await phone.sees('签收后七天内')
})

test('a user who signs out of the shop leaves no messages, photos or personal data on the phone', async () => {
  const { page, phone } = await visit('/pages/notice/notice', { signedIn: true })
  await phone.tap('鸢江体育用品')
  await phone.type('请输入', '我住望潮街道')
  await phone.tap('发送')
  await phone.tap('更多方式')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('照片')
  await (await chooser).setFiles({ name: 'door.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await phone.sees('查看图片')
  await phone.misses('正在发送')
  /** Returns everything that the browser stores for the app. */
  const kept = () =>
    page.evaluate(async () => {
      const database = await new Promise<IDBDatabase>(resolve => {
        const opening = indexedDB.open('phone')
        opening.onsuccess = () => resolve(opening.result)
      })
      const shelves = database.transaction(['storage', 'files'])
      const values = shelves.objectStore('storage').getAll()
      const files = shelves.objectStore('files').getAllKeys()
      await new Promise(resolve => (shelves.oncomplete = resolve))
      database.close()
      return JSON.stringify([values.result, files.result, { ...localStorage }, { ...sessionStorage }])
    })
  const before = await kept()
  for (const word of ['我住望潮街道', 'door.png']) expect(before).toContain(word)

  await page.evaluate(() => (location.hash = '/pages/user/setting/user'))
  await phone.tap('退出登录')
  await page.locator('dialog').getByText('退出', { exact: true }).tap()
  await phone.sees('退出成功')
  await expect.poll(kept).not.toContain('door.png')
  const { token, mobile, nickname } = sampleUsers.qing
  const left = await kept()
  for (const word of ['我住望潮街道', token, mobile, nickname]) expect(left).not.toContain(word)
})

test('a user can sign out of the shop even if the session has already expired', async () => {
  const storage = { 'fenwshop:search': '["跑鞋"]' }
  const { page, phone } = await visit('/pages/user/setting/user', { signedIn: sampleUsers.ke, storage })
  const lapse = { status: 401, json: { success: false, msg: '请登录' } }
  await page.route('**/fenwshop/user/logout*', route => route.fulfill(lapse))
  await phone.tap('退出登录')
  await page.locator('dialog').getByText('退出', { exact: true }).tap()
  await phone.sees('退出成功')
  expect(await page.evaluate(() => Object.keys(localStorage))).not.toContain('fenwshop:search')
})

test('a user applies to open a shop, and can look at the submitted form while it is being reviewed', async () => {
  const { page, phone } = await visit('/pages/shop/apply/details', { signedIn: true })
  await phone.tap('立即入驻')
  await phone.type('请输入姓名', '许青禾')
  await phone.type('请输入身份证号码', '47010219980412038X')
  const chooser = page.waitForEvent('filechooser')
  await phone.tap('上传图片')
  await (await chooser).setFiles({ name: 'card.png', mimeType: 'image/png', buffer: await page.screenshot() })
  await phone.hasSent()
  await phone.type('请输入微信号', 'qinghe')
  await phone.type('请输入手机号', '13800138000')
  await phone.tap('立即入驻')
  await phone.sees('提交成功')
  await phone.back()
  await phone.tap('入驻审核中')
  await phone.isOn('pages/shop/apply/apply')
  await expect.poll(() => page.getByPlaceholder('请输入微信号').inputValue()).toBe('qinghe')
})

test("a user's feedback about the shop is sent with their phone number, and appears in their list", async () => {
  const { page, phone } = await visit('/pages/user/feedback/feedback', { signedIn: true })
  await phone.tap('提交')
  await phone.sees('请填写问题和意见')
  await phone.type('请详细描述', '付款后页面空白')
  await phone.type('方便我们联系你', '13800138000')
  const sent = page.waitForRequest('**/feedback/add')
  await phone.tap('提交')
  expect((await sent).postDataJSON()).toMatchObject({ contact: '13800138000' })
  await phone.tap('查看反馈')
  await phone.sees('付款后页面空白')
})

test.each([
  ['existing', 'phone', '获取验证码', sampleUsers.qing.mobile, '女'],
  ['new', 'register', '下一步', '13900139007', '请选择性别'],
])("the shop's settings show a user's sex, or ask for it (%s user)", async (_, way, next, mobile, said) => {
  const { phone } = await visit(`/pages/user/auth/${way}?url=/pages/user/setting/user`)
  await phone.type('请输入手机号', mobile)
  await phone.tap(next)
  await phone.type('6位数字', '246810')
  await phone.isOn('pages/user/setting/user')
  await phone.sees(said)
})
