import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure, request } from '@/platform/http'
import { back, open, relaunch, topPage, usePageSource, useRoutes } from '@/platform/pages'
import { clearStorage } from '@/platform/storage'
import { addon } from './api/addon'
import { Refusal } from './failures'
import { routes } from './routes'
import { session } from './session'
import { admit, finishSignIn } from './sign-in'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))
const answer = (data: unknown, msg = '', code = 1) => ({ statusCode: 200, header: {}, data: { code, msg, data } })

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(request).mockReset()
  clearStorage()
  useRoutes(routes)
  usePageSource({ load: async () => ({}) })
  relaunch('/pages/new-login/phoneLogin')
})
afterEach(() => void vi.useRealTimers())

const signIn = () => {
  const page = open('/pages/new-login/verifiCode')!
  return admit(page, addon.mobilelogin.reply<{ token: string } | null>({ mobile: '13800138000', captcha: '2468' }))
}

it('lets in who still waits for it, not who has gone back, and nobody without a session', async () => {
  vi.mocked(request).mockResolvedValue(answer({ token: 'a' }))
  const late = signIn()
  back()
  expect(await late).toBeUndefined()
  expect(session.vuex_token).toBe('')

  vi.mocked(request).mockResolvedValueOnce(answer(null, '账号已停用'))
  await expect(signIn()).rejects.toEqual(new Refusal('账号已停用'))
  back()
  await signIn()
  expect(session.vuex_token).toBe('a')
})

it('waits a moment for the user’s record, and completes it once the network is back and the servers have time', async () => {
  vi.mocked(request).mockResolvedValueOnce(answer({ token: 'a' }))
  await signIn()
  let lose = (_: Error) => {}
  vi.mocked(request)
    .mockReturnValueOnce(new Promise((_, reject) => (lose = reject)))
    .mockResolvedValueOnce(answer(null, '系统繁忙，请稍后再试', 0))
    .mockResolvedValue(answer({ userInfo: { id: 7 } }))
  const finished = finishSignIn()
  await vi.advanceTimersByTimeAsync(2900)
  expect(topPage()?.route.path).toBe('pages/new-login/verifiCode')
  await vi.advanceTimersByTimeAsync(100)
  await finished
  expect(topPage()?.route.path).toBe('pages/index/index')

  lose(new HttpFailure('request:fail 网络连接超时'))
  await vi.advanceTimersByTimeAsync(20_000)
  expect(session.vuex_user.id).toBe(7)
})
