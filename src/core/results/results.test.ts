import { createApp, nextTick, ref } from 'vue'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { overlays } from '@/platform/dialogs'
import { storeFile } from '@/platform/files'
import { HttpFailure, request, upload } from '@/platform/http'
import { readStorage, writeStorage } from '@/platform/storage'
import { leadToSignIn } from '../session/auth-guard'
import { startSession, expireSession, clearSession } from '../session/session'
import { hasUnsentResults, RESULTS_KEY, sendInBackground, sendResults, useResult, type SentResult } from '.'
import type { Purpose } from './senders'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn(), upload: vi.fn() }))
vi.mock(import('../session/auth-guard'), async original => ({
  ...(await original()),
  leadToSignIn: vi.fn(),
  isOccupied: () => runs.value,
}))
const held = new Set<string>()
vi.mock(import('@/platform/locks'), async original => ({
  ...(await original()),
  acquireLock: what => Promise.resolve(held.has(what) ? undefined : (held.add(what), () => held.delete(what))),
}))
const runs = ref(false)
let draft: object | undefined
/** Path of the next result's video; 'false' without one. */
let video = 'false'
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  savePages: () => {},
  // The page of the result is open, though it may not be drawn yet.
  pageStack: {
    get value() {
      return draft ? [{ route: { path: '' }, kept: { draft } }] : []
    },
  },
  usePage: () => ({ handed: { num: '42', kcal: '42.00', time: '01:00', active_id: '11', path: video } }),
  // After a reload, a page finds its draft again.
  useDraft: (start: object) => (draft ??= { ...start }),
}))

/** The number that the servers have counted for the user over all saved results. */
let total = 0
/** How many results were sent, also without success. */
let saves = 0
/** 1 if the meeting only counts results with a video. */
let wantsVideos = 0
/** The endpoints that got a result, by the last folder of their paths. */
let saved: string[] = []
/** How the servers reply when the app asks what they have counted for the user. */
let ranking: 'shown' | 'refused' | 'broken' | 'unreachable' = 'shown'
const fates: ('lost before' | 'lost after' | 'refused' | 'busy')[] = []

beforeEach(() => {
  vi.useFakeTimers()
  draft = undefined
  video = 'false'
  total = saves = wantsVideos = 0
  saved = []
  fates.length = 0
  ranking = 'shown'
  startSession({ id: 1 }, 'a')
  vi.mocked(request).mockImplementation(async ({ url }) => {
    const answer = (data: unknown, code = 1, msg = '活动已结束') => ({
      statusCode: 200,
      header: {},
      data: { code, msg, data },
    })
    if (ranking === 'unreachable' && !/save$/i.test(url)) throw new HttpFailure('request:fail 网络连接超时')
    if (url.endsWith('/rankList')) {
      if (ranking === 'broken') return { statusCode: 500, header: {}, data: '<h1>500</h1>' }
      return ranking === 'refused' && !total ? answer(null, 0) : answer({ user: total ? { number: total } : null })
    }
    if (url.endsWith('/myVital')) return answer([{ heats: total }])
    if (url.endsWith('/Sport_Record/getList')) return answer({ data: [{ number: total }] })
    if (!/save$/i.test(url)) return answer({ ai_video_save: wantsVideos })
    saves++
    saved.push(url.split('/').at(-2)!)
    const fate = fates.shift()
    if (fate === 'refused') return answer({ userClockIn: { clock_in_num: 3, cur_even_clock_in_num: 1 } }, 0)
    if (fate === 'busy') return answer(null, 0, '系统繁忙，请稍后再试')
    if (fate !== 'lost before') total += 42
    if (fate) throw new HttpFailure('request:fail 网络连接超时')
    return answer(null)
  })
})
afterEach(async () => {
  writeStorage(RESULTS_KEY, undefined)
  // Retries that are still planned run now, and find nothing to send.
  await settle(10)
  vi.useRealTimers()
})

/** Opens the page of a result. */
async function finish(purpose: Purpose) {
  let result: SentResult | undefined
  const app = createApp({ setup: () => ((result = useResult(purpose)), () => null) })
  app.mount(document.createElement('div'))
  await settle()
  return { result: result!, leave: () => app.unmount() }
}
async function settle(seconds = 0) {
  await vi.advanceTimersByTimeAsync(seconds * 1000)
  // The table of endpoints is only loaded at the first call.
  await vi.dynamicImportSettled()
  await vi.advanceTimersByTimeAsync(0)
  await nextTick()
}

it.each([
  ['lost before', 2, true],
  // What the servers have counted for the user shows at once that the result has arrived.
  ['lost after', 1, false],
] as const)('saves a result only once if the connection is %s the result was saved', async (fate, sent, waits) => {
  fates.push(fate)
  const { result, leave } = await finish('meeting')
  expect(result.failure?.includes('自动保存') ?? false).toBe(waits)
  leave()
  await settle(10)
  expect([total, saves]).toEqual([42, sent])
  await settle(60)
  expect(saves).toBe(sent)
})

it.each(['refused', 'broken'] as const)(
  "saves a user's first result even if the ranking can't be loaded (%s)",
  async how => {
    ranking = how
    const { result } = await finish('meeting')
    expect([total, saves, result.failure]).toEqual([42, 1, undefined])
  },
)

it.each([
  ['lost before', 2],
  ['lost after', 1],
] as const)("saves a user's first result only once, although the connection breaks: %s", async (fate, sent) => {
  ranking = 'refused'
  fates.push(fate)
  await finish('meeting')
  await settle(10)
  expect([total, saves]).toEqual([42, sent])
})

it("doesn't send a result until the servers can be reached again", async () => {
  ranking = 'unreachable'
  fates.push('lost after')
  await finish('challenge')
  await settle(60)
  expect(saves).toBe(0)
  ranking = 'shown'
  await settle(30)
  expect([saves, total, hasUnsentResults()]).toEqual([1, 42, false])
})

it("doesn't resend a result that another browser tab has already sent", async () => {
  ranking = 'unreachable'
  const { result } = await finish('challenge')
  const [waiting] = readStorage<object[]>(RESULTS_KEY)!
  expect([saves, result.failure]).toEqual([0, expect.stringContaining('自动保存')])
  ranking = 'shown'
  writeStorage(RESULTS_KEY, [{ ...waiting, mark: '[[0,null]]' }])
  total += 42
  await settle(60)
  expect([saves, hasUnsentResults(), result.failure]).toEqual([0, false, undefined])

  draft = undefined
  ranking = 'unreachable'
  const next = await finish('challenge')
  expect(next.result.failure).toBeDefined()
  writeStorage(RESULTS_KEY, undefined)
  expect(next.result.failure).toBeUndefined()
})

it.each([
  ['before the result is sent', 0],
  ['while the result is being sent', 5],
  ['after the result has arrived', 15],
])("shows the servers' reply to a result even if the page is reloaded %s", async (_, seconds) => {
  const answer = vi.mocked(request).getMockImplementation()!
  vi.mocked(request).mockImplementation(async sent => {
    if (!sent.url.endsWith('/Sport_Record/save')) return answer(sent)
    await new Promise(resolve => setTimeout(resolve, 10_000))
    return { statusCode: 200, header: {}, data: { code: 1, msg: '', data: { userClockIn: { clock_in_num: 3 } } } }
  })
  // The pages of the earlier test cases are still open. The time identifies a result, so each case needs its own.
  const time = 5 + seconds
  draft = { time, isSent: true }
  sendInBackground('challenge', { num: '42', active_id: '11' }, { time })
  if (seconds) await settle(seconds)
  const { result } = await finish('challenge')
  await settle(10)
  expect([result.clockIn?.clock_in_num, saves, hasUnsentResults()]).toEqual([3, 0, false])
})

it('lets the user resend a result that the servers refused', async () => {
  fates.push('refused')
  const { result } = await finish('meeting')
  expect([result.failure, result.clockIn?.clock_in_num]).toEqual([expect.stringContaining('活动已结束'), 3])
  await settle(60)
  expect(saves).toBe(1)
  result.sendAgain()
  await settle()
  expect([total, result.failure]).toEqual([42, undefined])
})

it("doesn't send a result without a video to an event that requires a video", async () => {
  wantsVideos = 1
  const { result } = await finish('meeting')
  await settle(60)
  expect([saves, result.failure]).toEqual([0, undefined])
})

it('asks the user whether to resend a result that may have arrived already', async () => {
  ranking = 'broken'
  fates.push('lost after')
  await finish('meeting')
  const { result } = await finish('meeting')
  await settle(60)
  expect([saves, result.isUnsure]).toEqual([1, true])
  result.sendAgain()
  await settle()
  expect([saves, result.isUnsure]).toEqual([2, false])
})

it("if the session has expired, doesn't send a result until its owner signs in again", async () => {
  expireSession()
  const { result } = await finish('meeting')
  expect(result.failure).toContain('登录后')
  startSession({ id: 2 }, 'b')
  await settle()
  expect(saves).toBe(0)
  startSession({ id: 1 }, 'a')
  await settle()
  expect([saves, total]).toEqual([1, 42])
})

it("doesn't send a user's result while another user is signed in", async () => {
  const answer = vi.mocked(request).getMockImplementation()!
  vi.mocked(request).mockImplementationOnce(sent => (startSession({ id: 2 }, 'b'), answer(sent)))
  sendInBackground('challenge', { num: '42', active_id: '11' })
  await settle(10)
  expect(saves).toBe(0)
  startSession({ id: 1 }, 'a')
  await settle()
  expect([saves, total]).toEqual([1, 42])
})

it("assigns a guest's result to the first user who signs in", async () => {
  clearSession()
  sendInBackground('challenge', { num: '42', active_id: '11' })
  fates.push('lost before')
  startSession({ id: 1 }, 'a')
  await settle()
  startSession({ id: 2 }, 'b')
  await settle(60)
  expect(saves).toBe(1)
  startSession({ id: 1 }, 'a')
  await settle(10)
  expect([saves, total, hasUnsentResults()]).toEqual([2, 42, false])
})

it("doesn't open the sign-in page during a run, even if the session has expired", async () => {
  vi.mocked(request).mockResolvedValue({ statusCode: 200, header: {}, data: { code: 401, msg: '请登录', data: null } })
  vi.mocked(leadToSignIn).mockClear()
  runs.value = true
  sendInBackground('free', { num: '20' })
  await settle()
  runs.value = false
  expect([hasUnsentResults(), vi.mocked(leadToSignIn).mock.calls]).toEqual([true, []])
})

it.each([
  ['free', 'lost before', 2],
  ['free', 'lost after', 1],
  ['piece', 'lost after', 1],
] as const)(
  'saves a training of the type "%s" only once if the connection is %s the training was saved',
  async (purpose, fate, sent) => {
    fates.push(fate)
    const { leave } = await finish(purpose)
    leave()
    await settle(10)
    expect([total, saves, hasUnsentResults()]).toEqual([42, sent, false])
  },
)

it('resends a result that never arrived, even if another result has arrived since', async () => {
  fates.push('lost before')
  const { leave } = await finish('free')
  leave()
  total += 200
  await settle(10)
  expect([total, saves, hasUnsentResults()]).toEqual([242, 2, false])
})

it('sends other results even if the requests for some of them always time out', async () => {
  const answer = vi.mocked(request).getMockImplementation()!
  vi.mocked(request).mockImplementation(sent => {
    if (sent.url.endsWith('/Sport_Record/save')) throw new HttpFailure('request:fail 网络连接超时')
    return answer(sent)
  })
  for (const purpose of ['challenge', 'challenge', 'free'] as const) {
    sendInBackground(purpose, { num: '42', active_id: '11' })
    await settle(1)
  }
  await settle(30)
  expect(saved).toEqual(['Mytrain'])
})

it("sends a result less and less often if the servers are busy, but at once if the phone's clock is set back", async () => {
  fates.push('busy', 'busy', 'busy', 'busy')
  sendInBackground('free', { num: '42' })
  await settle(600)
  expect(saves).toBe(4)
  vi.setSystemTime(Date.now() - 24 * 3600_000)
  await settle(10)
  expect([saves, hasUnsentResults()]).toEqual([5, false])
})

it("doesn't let the user send the same result from two browser tabs", async () => {
  ranking = 'unreachable'
  const { result } = await finish('challenge')
  expect(result.failure).toContain('自动保存')
  ranking = 'shown'
  // The other window has sent the result.
  localStorage.removeItem(RESULTS_KEY)
  dispatchEvent(new StorageEvent('storage', { key: RESULTS_KEY }))
  await settle()
  expect(result.failure).toBe(undefined)
  result.sendAgain()
  await settle()
  expect(saves).toBe(0)
})

it('resends a refused result in the background once its result page is closed', async () => {
  const refused = { time: Date.now(), owner: 1, purpose: 'free', told: { num: '42' }, asks: 'refused' }
  writeStorage(RESULTS_KEY, [refused])
  draft = { time: refused.time, isSent: true }
  void sendResults()
  await settle(60)
  expect(saves).toBe(0)
  draft = undefined
  void sendResults()
  await settle(60)
  expect([total, hasUnsentResults()]).toEqual([42, false])
})

it("if the servers refuse a result, other tabs don't resend it while its page is open", async () => {
  fates.push('refused')
  const { leave } = await finish('free')
  // From here on, this is another window, where the page isn't open.
  draft = undefined
  void sendResults()
  await settle(60)
  expect(saves).toBe(1)
  leave()
  await settle(60)
  expect([total, hasUnsentResults()]).toEqual([42, false])
})

it('after the user leaves the result page, resends a training that the servers refused', async () => {
  fates.push('refused', 'refused')
  const { leave } = await finish('free')
  leave()
  await settle(20)
  expect([saves, hasUnsentResults()]).toEqual([1, true])
  await settle(120)
  expect([saves, total, hasUnsentResults()]).toEqual([3, 42, false])
})

it.each([
  ['leaves the question open to the next time', undefined, true],
  ['deletes it', false, false],
])('stores a refused training unless the user deletes it: the user %s', async (_, answer, isLeft) => {
  fates.push('refused')
  sendInBackground('free', { num: '20' })
  await settle(1)
  overlays.shown[0].close(answer)
  await settle()
  expect(hasUnsentResults()).toBe(isLeft)
})

it('saves a result as an ordinary training if its event refuses it and the user leaves the page', async () => {
  fates.push('refused')
  const { leave } = await finish('challenge')
  leave()
  await settle()
  expect([saved, hasUnsentResults()]).toEqual([['Sport_Record', 'Mytrain'], false])
})

it("doesn't report that an earlier result was refused until the current run is over", async () => {
  runs.value = true
  fates.push('refused')
  sendInBackground('challenge', { num: '20' })
  await settle(10)
  expect([saved, overlays.shown]).toEqual([['Sport_Record', 'Mytrain'], []])
  runs.value = false
  await settle()
  expect(overlays.shown).toMatchObject([{ props: { title: '成绩没有计入' } }])
  overlays.shown[0].close()
})

it('resends a result to its event if the servers were busy', async () => {
  fates.push('busy')
  const { leave } = await finish('challenge')
  leave()
  await settle(60)
  expect([saved, total, hasUnsentResults()]).toEqual([['Sport_Record', 'Sport_Record'], 42, false])
})

it("sends other results while a video can't be uploaded, and retries the video less and less often", async () => {
  const path = await storeFile(new Blob(['film']))
  let videos = 0
  vi.mocked(upload).mockImplementation(async () => {
    videos++
    await new Promise(resolve => setTimeout(resolve, 30_000))
    throw new HttpFailure('request:fail 网络连接失败')
  })
  sendInBackground('meeting', { active_id: '11', num: '42', path })
  await settle(1)
  sendInBackground('free', { num: '20' })
  await settle(1)
  expect(saved).toEqual(['Mytrain'])
  await settle(300)
  expect(videos).toBeLessThan(5)

  vi.mocked(upload).mockResolvedValue({ statusCode: 413, header: {}, data: '<h1>413</h1>' })
  await settle(900)
  expect([saved, hasUnsentResults()]).toEqual([['Mytrain', 'Mytrain'], false])
})

it('uploads a video only once, even if another result is sent during the upload', async () => {
  video = await storeFile(new Blob(['film']))
  let videos = 0
  vi.mocked(upload).mockImplementation(async () => {
    videos++
    await new Promise(resolve => setTimeout(resolve, 30_000))
    return { statusCode: 200, header: {}, data: JSON.stringify({ code: 1, data: { fullurl: '/film.mp4' } }) }
  })
  await finish('meeting')
  await settle(1)
  sendInBackground('free', { num: '20' })
  await settle(300)
  expect([videos, saves, hasUnsentResults()]).toEqual([1, 2, false])
})
