import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { busySign, overlays } from '@/platform/dialogs'
import { HttpFailure, request, upload } from '@/platform/http'
import { isQuiet } from '../reply'
import { vuex } from '../session'
import { $apis } from './shop'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn(), upload: vi.fn() }))
const answer = (data: unknown, statusCode = 200) =>
  vi.mocked(request).mockResolvedValue({ statusCode, header: {}, data })
const url = '/fenwshop/cart/list'

beforeEach(() => {
  vi.useFakeTimers()
  overlays.toast = undefined
  vuex('vuex_token', 'a')
})
afterEach(() => void vi.useRealTimers())

test('a success hands over the data, to callbacks and to who awaits it, with a status of 401 too', async () => {
  answer({ success: true, msg: '', data: [1] }, 401)
  const success = vi.fn()
  expect(await $apis.get({ url, success })).toEqual([1])
  expect(success).toHaveBeenCalledExactlyOnceWith([1])
})

test.each([
  ['a refusal', () => answer({ success: false, msg: '库存不足', data: null }), '库存不足'],
  ['a broken server', () => answer({ success: true, msg: '', data: [] }, 502), '网络请求错误！'],
  [
    'no answer',
    () => vi.mocked(request).mockRejectedValue(new HttpFailure('request:fail 网络连接超时')),
    '网络连接超时',
  ],
])('%s goes to the caller, or else to the user', async (_, arrange, words) => {
  arrange()
  const fail = vi.fn()
  await expect($apis.get({ url, fail })).rejects.toSatisfy(isQuiet)
  expect(fail.mock.lastCall?.[0].message).toBe(words)
  expect(overlays.toast).toBeUndefined()

  await expect($apis.get({ url })).rejects.toSatisfy(isQuiet)
  expect(overlays.toast?.text).toBe(words)
})

test.each([
  [120, 380],
  [800, 0],
])('after %i ms of waiting the sign stays %i ms more', async (waited, rest) => {
  vi.mocked(request).mockImplementation(
    () => new Promise((_, reject) => setTimeout(reject, waited, new HttpFailure('request:fail'))),
  )
  $apis.post({ url, loadingTip: '请稍后', fail() {} }).catch(() => {})
  await vi.advanceTimersByTimeAsync(waited + rest - 1)
  expect(busySign()?.text).toBe('请稍后')
  await vi.advanceTimersByTimeAsync(2)
  expect(busySign()).toBeUndefined()
})

test('an upload reads the text that comes back, and a store outside learns nothing of the session', async () => {
  vi.mocked(upload).mockResolvedValue({
    statusCode: 200,
    header: {},
    data: '{"success":true,"data":{"fullurl":"/a.png"}}',
  })
  const file = { filePath: 'file:1', name: 'file', data: { key: 'k' }, formData: null }
  expect(await $apis.upload({ url: 'https://store.example/put', ...file })).toEqual({ fullurl: '/a.png' })
  await $apis.upload({ url: '/common/upload', ...file })
  const [[outside], [inside]] = vi.mocked(upload).mock.calls
  expect(outside).toMatchObject({ url: 'https://store.example/put', formData: { key: 'k' }, header: {} })
  expect(inside).toMatchObject({ url: `${location.origin}/api/common/upload`, header: { token: 'a' } })
})
