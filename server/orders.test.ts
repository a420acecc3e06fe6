// @vitest-environment node
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { app } from './app'
import { gridOf } from './data/places/bookings'
import { dayOf, inDays } from './data/dates'
import { entrantCount } from './data/events/entries'
import { eventOf } from './data/events/events'
import { instructorOf, timesOf } from './data/places/instructors'
import { hoursOf, venueOf } from './data/places/venues'

const ask = async (who: string, method: 'GET' | 'POST', path: string, fields: Record<string, unknown> = {}) => {
  const headers = { token: `sample-${who}`, 'content-type': 'application/json' }
  const query = new URLSearchParams(fields as Record<string, string>).toString()
  const response =
    method === 'GET'
      ? await app.request(`${path}?${query}`, { headers })
      : await app.request(path, { method, headers, body: JSON.stringify(fields) })
  return response.json()
}
const pay = (order: unknown) => ask('lu', 'POST', '/pay/done', { order })

// At 10:00, so that no test runs into midnight.
beforeEach(() => vi.useFakeTimers({ toFake: ['Date'], now: inDays(0, '10:00') }))
afterEach(() => vi.useRealTimers())

it('lets a runner pay for an entry only once, and frees the place if the runner withdraws', async () => {
  const order = async (path: string, fields = {}) => ask('lu', 'POST', `/addons/match/order/${path}`, fields)
  const event = eventOf(1)
  const [group] = event.groups
  const wanted = { match_id: 1, batch_id: group!.id, material_id: group!.packs[0]!.id, amount: '0.01' }
  const before = entrantCount(event)

  const { data } = await order('create', wanted)
  expect((await order('list')).data.rows[0]).toMatchObject({ ...data, status: 0, amount: '80.00' })
  const text = (await order('pay', { ...data, paytype: 'wechat' })).data
  // For WeChat, the text is a JSON record, and the app reports the payment with that record.
  await pay(JSON.parse(text))
  expect((await order('info', data)).data.status).toBe(1)
  expect((await order('pay', data)).code).toBe(0)
  expect((await order('create', wanted)).msg).toBe('您已报名')
  expect(entrantCount(event)).toBe(before + 1)

  await order('quit', data)
  expect((await order('info', data)).data.status).toBe(8)
  expect(entrantCount(event)).toBe(before)
})

it('sells an hour on a court to only one user', async () => {
  const venue = venueOf(3)
  const [kind] = venue.courts
  const day = dayOf(inDays(3))
  const row = gridOf(venue, kind!, day).find(({ taken }) => taken.includes(false))!
  const field = row.taken.indexOf(false)
  const isSold = () => gridOf(venue, kind!, day).find(({ hour }) => hour === row.hour)!.taken[field]
  const submit = (who: string) =>
    ask(who, 'POST', '/addons/ball/order/submit_order2', {
      businessid: 3,
      cate_id: kind!.id,
      date: day,
      mobile: '13800138008',
      realname: '陆晓',
      list: [{ field, time: hoursOf(venue).indexOf(row.hour), price: 0.01 }],
    })
  const orders = async (type: string | number) =>
    (await ask('lu', 'POST', '/addons/ball/user/get_order_list_page', { type, page: 1 })).data.data

  const late = await submit('lu')
  expect(late.msg).toBe('成功')
  expect((await submit('man')).msg).toBe('所选场次已被预订，请重新选择')
  const { data: text } = (await ask('lu', 'POST', '/addons/ball/order/repay', { id: late.data.order_id })).data
  vi.advanceTimersByTime(5 * 60_000)
  expect(isSold()).toBe(false)
  await pay(text)
  expect(await orders(4)).toMatchObject([{ id: late.data.order_id, total: row.price.toFixed(2) }])

  const { order_id: id } = (await submit('lu')).data
  expect((await ask('man', 'POST', '/addons/ball/order/repay', { id })).code).toBe(0)
  await pay((await ask('lu', 'POST', '/addons/ball/order/repay', { id })).data.data)
  expect([isSold(), (await orders(1)).length]).toEqual([true, 1])
  // Only the venue's staff can mark the order as used, and only once.
  const writeOff = (who: string) => ask(who, 'POST', '/addons/ball/store/store_orderlog_used', { id })
  expect([(await writeOff('lu')).code, (await writeOff('he')).code, (await writeOff('he')).code]).toEqual([0, 1, 0])
  expect(await orders(2)).toMatchObject([{ id, status: '2' }])
})

it('lets only the instructor complete a lesson, and the pupil rate it only once', async () => {
  const [first] = timesOf(instructorOf(2))
  const wanted = { iid: 2, book_date: first!.day, book_time: [first!.times[0]!.time], mobile: '13800138008' }
  const instructor = (method: 'GET' | 'POST', path: string, fields: Record<string, unknown>, who = 'lu') =>
    ask(who, method, `/api/v1/kvra/Instructor/${path}`, fields)

  expect((await instructor('POST', 'book', wanted)).msg).toBe('预约成功')
  const [{ id }] = (await instructor('GET', 'myBook', { status: 0 })).data.data
  expect((await instructor('POST', 'instructorAdd', { id })).code).toBe(0)
  // An instructor can't complete a lesson before its day.
  expect((await instructor('POST', 'instructorAdd', { id }, 'he')).code).toBe(0)
  vi.setSystemTime(new Date(`${first!.day}T12:00:00+08:00`))
  await instructor('POST', 'instructorAdd', { id }, 'he')
  await instructor('GET', 'submitScore', { id, score: 4 })
  expect((await instructor('GET', 'submitScore', { id, score: 1 })).code).toBe(0)
  expect((await instructor('GET', 'myBook', { status: 1 })).data.data).toMatchObject([{ id, score: 4 }])
})
