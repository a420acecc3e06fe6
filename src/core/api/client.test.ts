import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { overlays } from '@/platform/dialogs'
import { HttpFailure, request } from '@/platform/http'
import { pageStack, relaunch, setPageSource, setRoutes } from '@/platform/pages'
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
  setRoutes(routes)
  setPageSource({ load: async () => ({}) })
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
    'GET with fields',
    () => v1.submitScore({ id: 5, score: 4 }),
    'GET',
    'v1/kvra/Instructor/submitScore',
    FORM,
    { id: 5, score: 4 },
  ],
  [
    'POST with JSON',
    () => v1.dynamicRead({ ids: [1] }),
    'POST',
    'v1/Notification/dynamicRead',
    'application/json',
    { ids: [1] },
  ],
  ['POST with fields', () => v1.getNoticeDetail({ id: 3 }), 'POST', 'home/notic_detial', FORM, { id: 3 }],
  ['POST without fields', () => v1.mycount(), 'POST', 'v1/my/Medal/mycount', FORM, {}],
])('uses the method, address and data format that an endpoint needs: %s', async (_, call, method, path, type, data) => {
  await call()
  const header = { 'content-type': type, token: 'a' }
  expect(request).toHaveBeenLastCalledWith({ url: `/api/${path}`, method, header, data })
})

test("sends each form with the form token from the servers' latest reply", async () => {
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

test("sends a guest's request to an endpoint under /addons/ only if the endpoint needs no sign-in", async () => {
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
  ['the code 1 as text', () => client.plain(), { code: '1', data: 7 }],
  ['the expected message', () => client.words(), { code: 0, msg: '收藏成功', data: 7 }],
  ['the status 1', () => client.status(), { status: 1, data: 7 }],
  ['the code 1 as a number', () => client.number(), { code: 1, data: 7 }],
  ['the code 1 with a busy message', () => client.any(), { code: 1, msg: '请勿频繁提交', data: 7 }],
  ['data without a code', () => client.any(), { data: 7 }],
  ['the code 200, if any is allowed', () => client.any(), { code: 200, data: 7 }],
  ['success: true with HTTP 401', () => shop.counts(), { success: true, data: 7 }, 401],
  ['the code 1 from the shop', () => shop.points(), { code: 1, data: 7 }],
])('accepts this reply as a success: %s', async (_, call, body, status = 200) => {
  answer(body, status)
  expect(await call()).toBe(7)
})

test('returns the whole reply of an endpoint that sends its data without a result code', async () => {
  for (const body of [[{ label: '中国大陆' }], { price: '80.00' }]) {
    answer(body)
    expect(await client.bare()).toEqual(body)
  }
  answer({ code: 0, msg: '组别不存在' })
  await expect(client.bare()).rejects.toThrow('组别不存在')
})

test.each([
  ['the code 0', () => client.plain(), { code: 0, msg: '名额已满' }, 200, Refusal],
  ['the code 1 as text, not as a number', () => client.number(), { code: '1', msg: '' }, 200, Refusal],
  ['the code 0 with HTTP 400', () => client.plain(), { code: 0, msg: '名额已满' }, 400, Refusal],
  ['the code 403', () => client.any(), { code: 403, msg: '没有权限' }, 200, Refusal],
  ['an unexpected message', () => client.words(), { code: 1, msg: '取消成功' }, 200, Refusal],
  ['the code 401 as text', () => client.any(), { code: '401', msg: '' }, 200, SignInNeeded],
  ['an error page', () => client.any(), '<h1>Error</h1>', 500, HttpFailure],
  ['a web page with HTTP 200', () => client.any(), '<!doctype html>', 200, HttpFailure],
  ['an empty reply', () => client.any(), null, 200, HttpFailure],
  ['a list', () => client.any(), [], 200, HttpFailure],
  ['the code 502 with HTTP 502', () => client.any(), { code: 502, msg: '' }, 502, HttpFailure],
  ['the code 429 with HTTP 429', () => client.plain(), { code: 429, msg: '' }, 429, HttpFailure],
  ['the code 0 with HTTP 503', () => client.plain(), { code: 0, msg: '没有成功' }, 503, HttpFailure],
  ['the code 500 with HTTP 200', () => client.any(), { code: 500, msg: '系统异常' }, 200, HttpFailure],
  ['the code 0 with a busy message', () => client.plain(), { code: 0, msg: '系统忙，请稍候重试' }, 200, HttpFailure],
  ['the code 2 with a busy message', () => client.any(), { code: 2, msg: '服务器开小差了' }, 200, HttpFailure],
  ['a busy message from the shop', () => shop.counts(), { success: false, msg: '操作太频繁' }, 200, HttpFailure],
  ['no code with HTTP 404', () => client.any(), { message: 'Not Found' }, 404, HttpFailure],
  ['success: false from the shop', () => shop.counts(), { success: false, msg: '库存不足' }, 400, Refusal],
  ['HTTP 401 from the shop', () => shop.counts(), { success: false, msg: '请登录' }, 401, SignInNeeded],
  ['HTTP 500 from the shop', () => shop.counts(), { success: false, msg: '' }, 500, HttpFailure],
  ['the code 500 with success: true', () => shop.counts(), { success: true, code: 500 }, 200, HttpFailure],
  ['a web page with HTTP 200 from the shop', () => shop.counts(), '<!doctype html>', 200, HttpFailure],
  ['the code -1 from the shop', () => shop.points(), { code: -1, msg: '积分不足' }, 200, Refusal],
  ['the code 0 with HTTP 401 from the shop', () => shop.points(), { code: 0, msg: '请登录' }, 401, SignInNeeded],
])('throws the right error for an unsuccessful reply: %s', async (_, call, body, status, kind) => {
  answer(body, status)
  const failure = await call().catch((error: unknown) => error)
  expect(failure).toBeInstanceOf(kind)
  const { msg = '' } = Object(body) as { msg?: string }
  if (kind !== SignInNeeded) expect((failure as Error).message).toContain(msg)
})

test('opens the sign-in page only once if two requests fail because the session has expired', async () => {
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
