import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { HttpFailure, request } from '@/platform/http'
import { back, open, pageStack, relaunch, topPage, setPageSource, setRoutes } from '@/platform/pages'
import { clearStorage } from '@/platform/storage'
import { addon } from '../api/addon'
import { Refusal } from '../api/failures'
import { routes } from '../routes'
import { session, setSession } from '../session/session'
import { signInFromReply, continueInterruptedSignIn } from './sign-in'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))
const answer = (data: unknown, msg = '', code = 1) => ({ statusCode: 200, header: {}, data: { code, msg, data } })

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(request).mockReset()
  clearStorage()
  setRoutes(routes)
  setPageSource({ load: async () => ({}) })
  relaunch('/pages/new-login/phoneLogin')
})
afterEach(() => void vi.useRealTimers())

const signIn = () => {
  const page = open('/pages/new-login/verifiCode')!
  return signInFromReply(
    page,
    addon.mobilelogin.reply<{ token: string } | null>({ mobile: '13800138000', captcha: '2468' }),
  )
}
/** What the servers answer, one after the other. */
const say = (...answers: unknown[]) => {
  vi.mocked(request).mockReset()
  for (const told of answers)
    if (told instanceof Error) vi.mocked(request).mockRejectedValueOnce(told)
    else vi.mocked(request).mockResolvedValueOnce(told as ReturnType<typeof answer>)
}
const token = answer({ token: 'a' })
const record = answer({ userInfo: { id: 7 } })
const lost = new HttpFailure('request:fail 网络连接失败')

it("doesn't sign the user in if they leave the sign-in page before the servers have replied", async () => {
  for (const before of [[], [token]]) {
    say(...before)
    vi.mocked(request).mockImplementationOnce(async () => (back(), before.length ? record : token) as never)
    expect(await signIn()).toBeUndefined()
    expect(session).toMatchObject({ vuex_token: '', vuex_entering: '' })
  }
  say(answer(null, '账号已停用'))
  await expect(signIn()).rejects.toEqual(new Refusal('账号已停用'))
  back()
  say(token, answer(null, '账号已停用', 0))
  await expect(signIn()).rejects.toThrow('账号已停用')
  expect(session).toMatchObject({ vuex_token: '', vuex_entering: '' })
})

it("signs the user in only after the servers have sent the user's data", async () => {
  say(token, lost, record)
  const entered = signIn()
  await vi.advanceTimersByTimeAsync(2900)
  expect(session).toMatchObject({ vuex_token: '', vuex_user: {} })
  await vi.advanceTimersByTimeAsync(100)
  expect(await entered).toEqual({ token: 'a' })
  expect(session).toMatchObject({ vuex_token: 'a', vuex_user: { id: 7 }, vuex_entering: '' })
  expect(vi.mocked(request).mock.calls.map(([{ header }]) => header?.token)).toEqual(['', 'a', 'a'])
})

it('completes an interrupted sign-in after a restart of the app', async () => {
  relaunch('/pages/social/detail')
  setSession('vuex_entering', 'a')
  say(answer({ userInfo: { id: 7, mobile: '13800138000', birthday: '1998-04-12' } }))
  const entered = continueInterruptedSignIn()
  expect(pageStack.value.map(({ route }) => route.path)).toEqual(['pages/social/detail', 'pages/new-login/phoneLogin'])
  await entered
  expect(session).toMatchObject({ vuex_token: 'a', vuex_user: { id: 7 } })
  expect(pageStack.value.map(({ route }) => route.path)).toEqual(['pages/index/index', 'pages/social/detail'])
})

it.each([
  [{}, 'phoneBindApple'],
  [{ mobile: '13912345678' }, 'improveInfo'],
])('continues an interrupted sign-up: a user with the data %j is led to the page %s', async (known, next) => {
  setSession('vuex_entering', 'a')
  say(answer({ userInfo: { id: 7, ...known } }))
  await continueInterruptedSignIn()
  expect(topPage()?.route.path).toBe(`pages/new-login/${next}`)
})
