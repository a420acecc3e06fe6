import { expect, test } from 'vitest'
import { eventOf } from '../server/data/events/events'
import { venues } from '../server/data/places/venues'
import { visit } from './visit'

test('a user can pay for an event at the third try', async () => {
  const { page, phone } = await visit('/pages/my/order/myOrder?current=1', { signedIn: true })
  let asked = 0
  page.on('request', request => void (asked += Number(request.url().endsWith('/order/pay'))))
  await phone.tap('市民篮球三人赛')
  await phone.refuse('order/pay', '系统繁忙')
  await phone.tap('立即支付')
  await phone.sees('系统繁忙')
  await phone.tap('立即支付')
  await phone.tap('支付失败')
  await phone.tap('确定')
  await phone.tap('取消支付')
  await phone.tap('先不取消')
  await phone.tap('立即支付')
  await phone.tap('再付一次')
  await phone.tap('支付成功')
  await phone.sees('报名成功')
  expect(asked).toBe(3)
  await phone.reload()
  await phone.tap('退赛')
  await page.locator('dialog').getByText('确定', { exact: true }).tap()
  await phone.sees('已退赛')
  await phone.back()
  await page.locator('.order', { hasText: '市民篮球三人赛' }).getByText('已退赛').waitFor()
})

test("a user's unpaid order at a venue is closed when the time for the payment is over", async () => {
  const { page, phone, send } = await visit('/pages/my/order/myOrder?tabCurrent=1', { signedIn: true })
  await phone.sees('没有待付款订单')
  const [ticket] = venues.flatMap(({ tickets }) => tickets)
  for (let count = 0; count < 2; count++)
    await send('/addons/ball/order/submit_ticketorder', {
      id: ticket!.id,
      num: 1,
      realname: '许青禾',
      mobile: '13800138000',
    })
  await phone.reload()
  await phone.refuse('cancel_ticketorder', '订单正在支付')
  const cancel = async () => {
    await phone.tap('取消订单')
    await page.locator('dialog').getByText('确定', { exact: true }).tap()
  }
  await cancel()
  await phone.sees('订单正在支付')
  await cancel()
  await phone.sees('取消订单成功')
  expect(await page.locator('.order').count()).toBe(1)

  await page.locator('.order > button').tap()
  await phone.sees('等待支付')
  await phone.tap('去支付')
  await phone.sees('确认支付')
  await phone.back()
  // The order must also close in time on a phone whose clock is ten minutes ahead.
  await page.clock.install({ time: Date.now() + 600_000 })
  await phone.reload()
  await phone.sees('去支付')
  await page.clock.fastForward('05:01')
  await phone.sees('订单已关闭')
  await phone.misses('去支付')
})

test('a user who double-taps the button to cancel an order cancels only that order', async () => {
  const { page, phone } = await visit('/pages/user/order/order?state=0', { signedIn: true, kept: false })
  const orders = [7001, 7002, 7003]
  await page.route('**/order/getOrderList*', async route => {
    const reply = await route.fetch()
    const { data, ...rest } = await reply.json()
    const unpaid = { ...data.data[0], state: 1, createtime: Date.now() / 1000 }
    const rows = orders.map(id => ({ ...unpaid, id }))
    await route.fulfill({ json: { ...rest, data: { ...data, data: rows, total: rows.length } } })
  })
  await page.route('**/order/cancelOrder', route => {
    orders.shift()
    return route.fulfill({ json: { code: 1, success: true, msg: '', data: null } })
  })
  await phone.reload()
  // Waits until the app has also loaded what it needs only after its first page.
  await page.waitForLoadState('networkidle')
  const cancel = page.getByText('取消订单').first()
  await cancel.tap({ trial: true })
  const { x, y } = (await cancel.boundingBox())!
  // Stops the phone's clock, so that no time passes between the two taps.
  await page.clock.pauseAt(await page.evaluate(() => Date.now() + 10_000))
  for (const left of [2, 2]) {
    await page.touchscreen.tap(x + 8, y + 8)
    await page.waitForFunction(count => document.querySelectorAll('.shop-order-sum').length === count, left)
  }
  await page.clock.resume()
  await phone.tap('取消订单')
  await phone.sees('订单已取消')
  expect(orders).toEqual([7003])
})

test('a user can resend a new address that the servers refused', async () => {
  const { page, phone } = await visit('/pages/user/address/address', { signedIn: true })
  await phone.tap('增加收货地址')
  await phone.type('姓名', '林小满')
  await phone.type('手机号码', '13900139000')
  await phone.tap('选择地区')
  await phone.tap('确定')
  await phone.type('支持智能联想', '望潮公园')
  await phone.tap('清波街264号')
  await phone.refuse('address/address', '地址数量已满')
  await phone.tap('完成')
  await phone.sees('地址数量已满')
  await phone.tap('完成')
  await phone.sees('地址添加成功')
  await phone.isOn('pages/user/address/address')
  await page.getByRole('button', { name: '编辑' }).last().tap()
  await phone.type('姓名', '林满满')
  await phone.reload()
  await phone.tap('保存')
  await phone.sees('林满满')
  await phone.misses('林小满')
})

test("a user isn't asked to pay again while their payment is being confirmed, even after a reload", async () => {
  const { page, phone, send } = await visit('', { signedIn: true })
  const [group] = eventOf(4).groups
  const wanted = { match_id: 4, batch_id: group!.id, material_id: group!.packs[0]!.id }
  const made = await send('/addons/match/order/create', wanted)
  const { orderid } = ((await made.json()) as { data: { orderid: string } }).data
  await page.evaluate(orderid => (location.hash = `/pages/my/order/order_detail?orderid=${orderid}`), orderid)

  // The app is closed during the payment. The user can then say that they haven't paid, and needn't wait for a
  // confirmation.
  await phone.tap('立即支付')
  await phone.sees('支付成功')
  await phone.reload()
  await phone.tap('我没有付款')
  await page.locator('dialog').getByText('我没有付款').tap()

  let notice = {}
  await page.route('**/pay/done', route => void (notice = route.request().postDataJSON()))
  await phone.tap('立即支付')
  const paid = page.waitForRequest('**/pay/done')
  await phone.tap('支付成功')
  await paid
  await phone.reload()
  await phone.sees('付款确认中')
  await phone.misses('取消支付')
  await phone.misses('立即支付')

  await page.evaluate(() => (location.hash = '/pages/game/game_detail?id=4'))
  await phone.isOn('pages/game/game_detail')
  await phone.tap('公路车组')
  await page.locator('.match-foot').getByText('付款确认中').waitFor()
  expect(await page.getByRole('button', { name: '报名', exact: true }).count()).toBe(0)

  await send('/pay/done', notice)
  await phone.wait(10)
  await phone.sees('已报名')
})

test('a user who denies access to their position is told that the check-in needs it', async () => {
  const storage = { positionedAt: String(Date.now()) }
  const { page, phone } = await visit('/pages/my/items', { signedIn: true, storage })
  await page.evaluate(() => {
    navigator.geolocation.watchPosition = (_, failed) => {
      setTimeout(() => failed?.({ code: 1 } as GeolocationPositionError))
      return 1
    }
  })
  await page.getByRole('button', { name: '签到', exact: true }).first().tap()
  await phone.sees('请打开定位后再签到')
})
