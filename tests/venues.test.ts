import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { sampleUsers } from '../server/data/people/people'
import { venues } from '../server/data/places/venues'
import { cameraVideoOfPicture } from './camera-video'
import { visit } from './visit'

const [hall] = venues
const badminton = hall!.courts.find(({ sport }) => sport === '羽毛球')!

const inTown = { latitude: 31.199, longitude: 122.905 }

/** Books a court as another user, who is faster. */
const bookAsOtherUser = (page: Page, date: string, field: number) =>
  page.evaluate(
    async ([body, token]) => {
      const headers = { token, 'content-type': 'application/json' }
      await fetch('/addons/ball/order/submit_order2', { method: 'POST', headers, body })
    },
    [
      JSON.stringify({
        ...{ businessid: hall!.id, cate_id: badminton.id, date, realname: '陈哲', mobile: '13800138001' },
        list: [{ field, time: 12 }],
      }),
      sampleUsers.zhe.token,
    ] as const,
  )

test('a user whose first choice of court is taken books another one, pays and checks in', async () => {
  const { page, phone } = await visit(`/pages/venue/venueMotion?molds=${badminton.sport}`, {
    signedIn: true,
    place: inTown,
  })
  await phone.sees(hall!.name)
  await phone.misses('望潮游泳馆')
  await phone.tap(hall!.name)
  // The sport that the user has searched for is chosen, although the hall offers others, too.
  await page.getByRole('radio', { name: badminton.sport, checked: true }).waitFor()
  await page.getByRole('button', { name: /^预订/ }).nth(2).tap()
  const atSeven = page.getByRole('button', { name: /19:00-20:00 .*可预定/ })
  // Courts that were chosen for one day must not be booked for another day.
  await atSeven.first().tap()
  await page.locator('.court-booking .day-strip button').nth(1).tap()
  await phone.tap('确定')
  await phone.misses('提交订单')
  const field = parseInt((await atSeven.first().getAttribute('aria-label'))!)
  await atSeven.first().tap()
  await atSeven.first().tap()
  await phone.tap('提交订单')
  await phone.type('手机号码', '13800138000')
  await phone.type('用户姓名', '许青禾')
  await bookAsOtherUser(page, (await page.locator('.facts dd').nth(1).textContent())!, field - 1)
  await phone.tap('立即支付')
  await phone.sees('所选场次已被预订')
  await phone.tap('重新选择场次')
  await phone.sees(`${field}号场地 已被预订`)
  await phone.tap(`移除${field}号场地`)
  await phone.tap('提交订单')

  let sent = 0
  page.on('request', request => void (sent += Number(request.url().endsWith('/submit_order2'))))
  await phone.loseReply('submit_order2')
  await phone.tap('立即支付')
  await phone.sees('没有收到回复')
  await phone.tap('立即支付')
  await phone.sees('56.25')
  expect(sent).toBe(1)
  await phone.refuse('order/repay', '系统繁忙')
  await phone.tap('确认支付')
  await phone.sees('系统繁忙')
  await phone.tap('确认支付')
  await phone.tap('支付成功')
  await phone.tap('查看订单')
  await phone.sees('待使用')

  const code = await page.getByAltText('二维码').getAttribute('src')
  const video = await cameraVideoOfPicture(decodeURIComponent(code!.slice(code!.indexOf(',') + 1)))
  const counter = await visit('/pages/merchant/index', { signedIn: sampleUsers.he, video })
  await counter.phone.tap('核销扫码')
  await counter.phone.sees('核销成功')
  await counter.phone.tap('核销扫码')
  await counter.phone.sees('二维码已使用')
  await phone.reload()
  await phone.sees('已使用')
  await phone.back()
  await phone.isOn('pages/venue/venueDetails')
})

test('a user books a gym that costs nothing, although the reply gets lost, and can open its door', async () => {
  const { phone } = await visit('/pages/venue/venueDetails?id=6', { signedIn: true })
  await phone.refuse('order/book', '今天已经约满')
  await phone.tap('预定')
  await phone.tap('确定提交')
  await phone.sees('今天已经约满')
  await phone.tap('返回')
  await phone.tap('预定')
  await phone.loseReply('order/book')
  await phone.tap('确定提交')
  await phone.sees('没有收到回复')
  await phone.tap('确定提交')
  await phone.sees('预定成功')
  await phone.tap('前往查看')
  await phone.isOn('pages/reserve/index')
  await phone.back()
  await phone.tap('已预定')
  await phone.sees('可使用')

  for (const [person, answer] of [
    [sampleUsers.qing, '开门成功'],
    [sampleUsers.zhe, '开门失败'],
  ] as const) {
    const door = await visit('/pages/reserve/open?id=D0601', { signedIn: person })
    await door.phone.tap('点击开门')
    await door.phone.sees(answer)
  }
})

test("a user can't pay for an order that they have cancelled on another phone", async () => {
  const { phone } = await visit(`/pages/venue/venueDetails?id=${hall!.id}`, { signedIn: true })
  await phone.tap(hall!.tickets[0]!.title)
  await phone.type('手机号码', '１３８ ００１３ ８０００')
  await phone.type('用户姓名', '许青禾')
  await phone.tap('立即支付')
  await phone.sees('确认支付')
  const other = await visit('/pages/my/order/myOrder?current=0&tabCurrent=1', { signedIn: true })
  await other.phone.tap('取消订单')
  await other.page.getByRole('button', { name: '确定', exact: true }).tap()
  await other.phone.sees('取消订单成功')
  await phone.reload()
  await phone.sees('订单已取消')
})
