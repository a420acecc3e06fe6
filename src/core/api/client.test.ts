import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { overlays } from '@/platform/dialogs'
import { HttpFailure, request } from '@/platform/http'
import { pageStack, relaunch, usePageSource, useRoutes } from '@/platform/pages'
import { clearStorage } from '@/platform/storage'
import { Refusal, SignInNeeded } from './failures'
import { routes } from '../routes'
import { startSession, expireSession, session } from '../session/session'
import { addon } from './addon'
import { createClient } from './client'
import { shop } from './shop'
import { v1 } from './v1'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))
const asked = vi.mocked(request)
const answer = (data: unknown, statusCode = 200, header = {}) => asked.mockResolvedValue({ statusCode, header, data })
const pages = () => pageStack.value.map(page => page.route.path)

beforeEach(() => {
  vi.useFakeTimers()
  clearStorage()
  asked.mockReset()
  overlays.toast = undefined
  useRoutes(routes)
  usePageSource({ load: async () => ({}) })
  relaunch('/pages/my/help')
  startSession({ id: 7 }, 'a')
  answer({ code: 1, msg: '', data: {} })
})

afterEach(() => {
  vi.runAllTimers()
  vi.useRealTimers()
})

const FORM = 'application/x-www-form-urlencoded'
test.each([
  [
    'fields',
    () => v1.submitScore({ id: 5, score: 4 }),
    'GET',
    'v1/kvra/Instructor/submitScore',
    FORM,
    { id: 5, score: 4 },
  ],
  ['JSON', () => v1.dynamicRead({ ids: [1] }), 'POST', 'v1/Notification/dynamicRead', 'application/json', { ids: [1] }],
  ['a record of the caller’s', () => v1.getNoticeDetail({ id: 3 }), 'POST', 'home/notic_detial', FORM, { id: 3 }],
  ['nothing', () => v1.mycount(), 'POST', 'v1/my/Medal/mycount', FORM, {}],
])('the table says how %s are sent', async (_, call, method, path, type, data) => {
  await call()
  const header = { 'content-type': type, token: 'a' }
  expect(request).toHaveBeenLastCalledWith({ url: `/api/${path}`, method, header, data })
})

test('an add-on call says who asks, and gives back the form token of the last reply', async () => {
  answer({ code: 1, msg: '', data: { __token__: 'from data' } }, 200, { __token__: 'from header' })
  await addon.getmatch({ type: 6 })
  await addon.postForm({ project_id: 3 })
  const [[get], [post]] = asked.mock.calls
  expect(get).toMatchObject({ method: 'GET', url: '/addons/miniform/myCollection/myCollection', data: { type: 6 } })
  expect(get.header).toMatchObject({ token: 'a', uid: '7', 'x-requested-with': 'xmlhttprequest' })
  expect(post.data).toEqual({ project_id: 3, __token__: 'from data' })
  expect(post.header?.sid).toMatch(/^\w{32}$/)
  expect(post.header?.sid).toBe(get.header?.sid)
})

test('without a session only open add-on endpoints are asked', async () => {
  expireSession()
  await expect(addon.mySignUp()).rejects.toThrow(SignInNeeded)
  expect(asked).not.toHaveBeenCalled()
  await addon.getSmsSend({ mobile: '13800138000', event: 'mobilelogin' })
  expect(asked).toHaveBeenCalledOnce()
})

const client = createClient(
  {
    plain: 'GET plain',
    words: 'GET words | msg 收藏成功',
    status: 'GET status | status',
    number: 'GET number | number',
    any: 'GET any | any',
    bare: 'GET bare | bare',
  },
  request as never,
  () => session.vuex_token,
)
test.each([
  ['the code 1', () => client.plain(), { code: 1, data: 7 }],
  ['the code as text', () => client.plain(), { code: '1', data: 7 }],
  ['the agreed words', () => client.words(), { code: 0, msg: '收藏成功', data: 7 }],
  ['a status', () => client.status(), { status: 1, data: 7 }],
  ['a number', () => client.number(), { code: 1, data: 7 }],
  ['words beside the code 1', () => client.any(), { code: 1, msg: '请勿频繁提交', data: 7 }],
  ['data without a code', () => client.any(), { data: 7 }],
  ['any code', () => client.any(), { code: 200, data: 7 }],
  ['the shop’s flag, with any HTTP status', () => shop.counts(), { success: true, data: 7 }, 401],
  ['the code 1 where the shop asks the main server', () => shop.points(), { code: 1, data: 7 }],
])('a yes: %s', async (_, call, body, status = 200) => {
  answer(body, status)
  expect(await call()).toBe(7)
})

test('a bare reply is the data, unless it says no', async () => {
  for (const body of [[{ label: '中国大陆' }], { price: '80.00' }]) {
    answer(body)
    expect(await client.bare()).toEqual(body)
  }
  answer({ code: 0, msg: '组别不存在' })
  await expect(client.bare()).rejects.toThrow('组别不存在')
})

test.each([
  ['a no', () => client.plain(), { code: 0, msg: '名额已满' }, 200, Refusal],
  ['a text for a number', () => client.number(), { code: '1', msg: '' }, 200, Refusal],
  ['a no with an error status', () => client.plain(), { code: 0, msg: '名额已满' }, 400, Refusal],
  ['no right', () => client.any(), { code: 403, msg: '没有权限' }, 200, Refusal],
  ['other words than the agreed', () => client.words(), { code: 1, msg: '取消成功' }, 200, Refusal],
  ['no session, as text', () => client.any(), { code: '401', msg: '' }, 200, SignInNeeded],
  ['an error page', () => client.any(), '<h1>Error</h1>', 500, HttpFailure],
  ['a page in place of the answer', () => client.any(), '<!doctype html>', 200, HttpFailure],
  ['nothing', () => client.any(), null, 200, HttpFailure],
  ['a list', () => client.any(), [], 200, HttpFailure],
  ['a broken server with a code of its own', () => client.any(), { code: 502, msg: '' }, 502, HttpFailure],
  ['a server that has too much to do', () => client.plain(), { code: 429, msg: '' }, 429, HttpFailure],
  ['a no of a broken server', () => client.plain(), { code: 0, msg: '没有成功' }, 503, HttpFailure],
  ['a fault of theirs as a code', () => client.any(), { code: 500, msg: '系统异常' }, 200, HttpFailure],
  ['busy servers', () => client.plain(), { code: 0, msg: '系统忙，请稍候重试' }, 200, HttpFailure],
  ['busy servers where any code is a yes', () => client.any(), { code: 2, msg: '服务器开小差了' }, 200, HttpFailure],
  ['busy servers of the shop', () => shop.counts(), { success: false, msg: '操作太频繁' }, 200, HttpFailure],
  ['a failed status without a code', () => client.any(), { message: 'Not Found' }, 404, HttpFailure],
  ['a no of the shop', () => shop.counts(), { success: false, msg: '库存不足' }, 400, Refusal],
  ['no session in the shop', () => shop.counts(), { success: false, msg: '请登录' }, 401, SignInNeeded],
  ['a broken shop', () => shop.counts(), { success: false, msg: '' }, 500, HttpFailure],
  ['a code of the main server’s own to the shop', () => shop.points(), { code: -1, msg: '积分不足' }, 200, Refusal],
  ['no session in the main server’s form', () => shop.points(), { code: 0, msg: '请登录' }, 401, SignInNeeded],
])('no yes: %s', async (_, call, body, status, kind) => {
  answer(body, status)
  const failure = await call().catch((error: unknown) => error)
  expect(failure).toBeInstanceOf(kind)
  const { msg = '' } = Object(body) as { msg?: string }
  if (kind !== SignInNeeded) expect((failure as Error).message).toContain(msg)
})

test('a session that has ended leads to the sign-in once, and its late replies leave a new one alone', async () => {
  answer({ code: 401, msg: '请登录后操作', data: null })
  await Promise.allSettled([addon.mySignUp(), v1.homeIndex()])
  expect(session.vuex_token).toBe('')
  vi.advanceTimersByTime(1000)
  expect(pages()).toEqual(['pages/my/help', 'pages/new-login/phoneLogin'])

  startSession({ id: 7 }, 'old')
  relaunch('/pages/my/help')
  const late = addon.mySignUp().catch(() => {})
  startSession({ id: 7 }, 'new')
  await late
  vi.advanceTimersByTime(1000)
  expect(session.vuex_token).toBe('new')
  expect(pages()).toEqual(['pages/my/help'])
})
