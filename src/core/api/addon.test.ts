import { beforeEach, expect, test, vi } from 'vitest'
import { overlays } from '@/platform/dialogs'
import { HttpFailure, request } from '@/platform/http'
import { pageStack, relaunch, useRoutes } from '@/platform/pages'
import { clearStorage } from '@/platform/storage'
import { isQuiet } from '../reply'
import { routes } from '../routes'
import { session, vuex } from '../session'
import { $api } from './addon'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))
const asked = vi.mocked(request)
const answer = (data: unknown, statusCode = 200, header = {}) => asked.mockResolvedValue({ statusCode, header, data })
const toasted = () => overlays.toast?.text
const pages = () => pageStack.value.map(page => page.route.path)

beforeEach(() => {
  clearStorage()
  asked.mockReset()
  overlays.toast = undefined
  useRoutes(routes)
  relaunch('/pages/my/help')
  vuex('vuex_token', 'a')
  vuex('vuex_user', { id: 7, token: 'a' })
  answer({ code: 1, msg: '', data: {} })
})

test('a call says who asks, and gives back the form token of the last reply', async () => {
  answer({ code: 1, msg: '', data: { __token__: 'from data' } }, 200, { __token__: 'from header' })
  await $api.getmatch({ type: 6 })
  await $api.postForm({ project_id: 3 })
  const [[get], [post]] = asked.mock.calls
  expect(get).toMatchObject({ method: 'GET', url: '/addons/miniform/myCollection/myCollection', data: { type: 6 } })
  expect(get.header).toMatchObject({ token: 'a', uid: '7', 'x-requested-with': 'xmlhttprequest' })
  expect(post.data).toEqual({ project_id: 3, __token__: 'from data' })
  expect(post.header?.sid).toMatch(/^\w{32}$/)
  expect(post.header?.sid).toBe(get.header?.sid)
})

test('without a session only open endpoints are asked', async () => {
  vuex('vuex_token', '')
  await expect($api.mySignUp()).rejects.toSatisfy(isQuiet)
  expect(asked).not.toHaveBeenCalled()
  await $api.getSmsSend({ mobile: '13800138000', event: 'mobilelogin' })
  expect(asked).toHaveBeenCalledOnce()
})

test.each([
  ['a refusal', 200, { code: 0, msg: '名额已满' }, undefined],
  ['a refusal with an error status', 500, { code: 0, msg: '名额已满' }, undefined],
  ['no right', 200, { code: 403, msg: '没有权限' }, '没有权限'],
  ['an unknown code', 200, { code: '401', msg: '' }, undefined],
  ['a body without code', 200, { image: '/uploads/a.png' }, undefined],
])('%s reaches the caller', async (_, status, body, toast) => {
  answer(body, status)
  expect(await $api.mySignUp()).toEqual(body)
  expect(toasted()).toBe(toast)
  expect(session.vuex_token).toBe('a')
})

test.each([
  ['an error page', 500, '<h1>Error</h1>'],
  ['a page in place of the reply', 200, '<!doctype html>'],
  ['nothing', 200, null],
  ['an error with a code of its own', 502, { code: 502, msg: '' }],
])('%s is told to the user and ends the call quietly', async (_, status, body) => {
  answer(body, status)
  await expect($api.mySignUp()).rejects.toSatisfy(isQuiet)
  expect(toasted()).toBe('网络请求错误！')
})

test('a lost network is told to the user and ends the call quietly', async () => {
  asked.mockRejectedValue(new HttpFailure('request:fail 网络连接超时'))
  await expect($api.mySignUp()).rejects.toSatisfy(isQuiet)
  expect(toasted()).toBe('网络连接超时')
})

test('a session that has ended leads to the sign-in page once, and its late replies leave a new one alone', async () => {
  answer({ code: 401, msg: '请登录后操作', data: null })
  const calls = [$api.mySignUp(), $api.jurisdiction()]
  expect(await Promise.all(calls)).toHaveLength(2)
  expect(session.vuex_token).toBe('')
  vi.setSystemTime(Date.now() + 5000)
  await $api.config()
  vi.useRealTimers()
  expect(pages()).toEqual(['pages/my/help', 'pages/new-login/phoneLogin'])

  vuex('vuex_token', 'old')
  const late = $api.mySignUp()
  vuex('vuex_token', 'new')
  relaunch('/pages/my/help')
  await late
  expect(session.vuex_token).toBe('new')
  expect(pages()).toEqual(['pages/my/help'])
})
