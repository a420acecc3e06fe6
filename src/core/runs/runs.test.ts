import 'fake-indexeddb/auto'
import { beforeEach, expect, test, vi } from 'vitest'
import { overlays } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { clearStorage, readStorage, removeStorage, writeStorage } from '@/platform/storage'
import { addon } from '../api/addon'
import { v1 } from '../api/v1'
import { Refusal, SignInNeeded } from '../api/failures'
import { fetchPhoneClockLeadMs } from '../api/phone-clock'
import { startSession } from '../session/session'
import { sendRun, trackText } from './send-run'
import { storeRun, newRun, openTrack, storedRuns, type Fix } from './stored'
import { endRun, offerToResumeRun, sendEndedRuns, askToContinueRun } from './unfinished'

vi.mock('../api/v1', () => ({ v1: { saveCoordinateHistory: { reply: vi.fn() }, homeIndex: vi.fn(async () => ({})) } }))
vi.mock('../api/phone-clock', () => ({ fetchPhoneClockLeadMs: vi.fn(async () => 0) }))
vi.mock('../api/addon', () => ({ addon: { omMatchFinish: vi.fn(), signSuccess: vi.fn() } }))
const post = vi.mocked(v1.saveCoordinateHistory.reply)
const asked = vi.mocked(addon.omMatchFinish)

const signIn = (id: number) => startSession({ id }, `token ${id}`)
const fixAt = (at: number): Fix => ({ latitude: 31.2, longitude: 122.9 + at / 1e4, time: 1_800_000_000 + at, at })

const home = { open: vi.fn(), isOnTop: () => true }
const answerQuestion = (answer?: boolean) => overlays.shown[0]!.close(answer)

let lastId = 0
/** Stores a run that has one position for each second. */
function record(match: string, seconds: number, isRoute = false) {
  const run = { ...newRun(match, isRoute), id: ++lastId, distance: seconds / 100, time: seconds, ncount: 4 }
  const track = openTrack(run)
  for (let at = 0; at < seconds; at++) track.add(fixAt(at))
  storeRun(run)
  return run
}

beforeEach(() => {
  clearStorage()
  signIn(1)
  post.mockReset().mockResolvedValue({ code: 1, msg: '', data: 1 })
  asked.mockReset().mockResolvedValue({ km: '0.00', use_time: '00:00:00' })
})

test('stores a long track in parts, and reads it back unchanged', () => {
  const run = record('8', 250)
  expect(openTrack(run).fixes).toEqual(Array.from({ length: 250 }, (_, at) => fixAt(at)))
  expect(readStorage<Fix[]>(`originalArray:${run.id}:2`)).toHaveLength(50)
})

test('splits the track of a run at each pause, unless the run follows a route', () => {
  const fixes: Fix[] = [fixAt(0), fixAt(1), { ...fixAt(9), starts: true }]
  const sent = (isRoute: boolean) => JSON.parse(atob(trackText(fixes, isRoute))) as object[][]
  expect(sent(false).map(({ length }) => length)).toEqual([2, 1])
  expect(sent(true).map(({ length }) => length)).toEqual([3])
  expect(sent(true)[0]![0]).toEqual({ lat: 31.2, lng: 122.9, time: 1_800_000_000 })
})

test("corrects the times in the track of a run if the phone's clock is wrong", async () => {
  vi.mocked(fetchPhoneClockLeadMs).mockResolvedValueOnce(3_600_000)
  await sendRun(endRun(record('8', 2)))
  const track = JSON.parse(atob(String(post.mock.calls[0]![0]!.coordinate))) as { time: number }[][]
  expect(track[0]!.map(({ time }) => time)).toEqual([0, 1].map(at => fixAt(at).time - 3600))
})

const lost = new HttpFailure('request:fail')
const outcomes: [string, boolean, () => unknown, number, unknown][] = [
  ['saved', false, () => {}, 0, undefined],
  ['refused', false, () => post.mockRejectedValue(new Refusal('配速异常')), 1, Refusal],
  ['connection lost', false, () => post.mockRejectedValue(lost), 1, HttpFailure],
  [
    'code -1 for a run without a route',
    false,
    () => post.mockResolvedValue({ code: -1, msg: '不行', data: null }),
    1,
    Refusal,
  ],
  [
    'code -1 for a run along a route',
    true,
    () => post.mockResolvedValue({ code: -1, msg: '', data: null }),
    0,
    undefined,
  ],
]
test.each(outcomes)(
  'deletes a run from the phone only after the servers accept it: %s',
  async (_, isRoute, answer, left, failure) => {
    const run = endRun(record('9', 30, isRoute))
    answer()
    if (failure) await expect(sendRun(run)).rejects.toThrow(failure as typeof Error)
    else await sendRun(run)
    expect(storedRuns()).toHaveLength(left)
    expect(openTrack(run).fixes).toHaveLength(left ? 30 : 0)
    expect(post.mock.lastCall![0]).toMatchObject({ activity_id: '9', time: 30, ncount: isRoute ? 4 : '' })
  },
)

test("if the servers' reply gets lost, checks whether a run has arrived before resending it", async () => {
  const run = endRun(record('8', 3725))
  post.mockRejectedValueOnce(lost)
  await expect(sendRun(run)).rejects.toThrow()
  asked.mockResolvedValue({ km: '12.00', use_time: '01:02:04' })
  post.mockRejectedValueOnce(lost)
  await expect(sendRun(storedRuns()[0]!)).rejects.toThrow()
  expect(post).toHaveBeenCalledTimes(2)
  // The reply with the runner's total may get lost as well.
  asked.mockRejectedValueOnce(lost).mockResolvedValue({ km: '37.25', use_time: '01:02:05' })
  await sendRun(storedRuns()[0]!)
  expect(post).toHaveBeenCalledTimes(2)
  expect(storedRuns()).toEqual([])
})

test("sends a run even if the runner's total distance can't be loaded", async () => {
  const run = endRun({ ...record('8', 1800), credited: 10 })
  vi.mocked(addon.signSuccess).mockRejectedValue(lost)
  await sendRun(run)
  expect(storedRuns()).toEqual([])
})

test("doesn't resend a run if the runner's total distance shows that the servers have saved it", async () => {
  const run = endRun({ ...record('8', 1800), credited: 10 })
  const entered = vi.mocked(addon.signSuccess)
  entered.mockResolvedValue({ user_kilometer: '10.00' })
  post.mockRejectedValue(lost)
  await expect(sendRun(run)).rejects.toThrow()
  // Another run has arrived meanwhile.
  entered.mockResolvedValue({ user_kilometer: '15.02' })
  await expect(sendRun(storedRuns()[0]!)).rejects.toThrow()
  expect(post).toHaveBeenCalledTimes(2)
  entered.mockResolvedValue({ user_kilometer: '33.11' })
  await sendRun(storedRuns()[0]!)
  expect(post).toHaveBeenCalledTimes(2)
  expect(storedRuns()).toEqual([])
})

test('resends a run that never reached the servers, even if it is only a few metres long', async () => {
  vi.mocked(addon.signSuccess).mockResolvedValue({ user_kilometer: '10.00' })
  post.mockRejectedValueOnce(lost)
  const run = endRun({ ...record('8', 4), credited: 10 })
  await expect(sendRun(run)).rejects.toThrow()
  await sendRun(storedRuns()[0]!)
  expect(post).toHaveBeenCalledTimes(2)
})

test('before sending a run, checks whether the previous run of the same event has arrived', async () => {
  let total = 10
  vi.mocked(addon.signSuccess).mockImplementation(async () => ({ user_kilometer: total }))
  post.mockImplementation(async run => {
    total += Number(run!.time) / 100
    return { code: 1, msg: '', data: 1 }
  })
  post.mockImplementationOnce(async () => {
    total += 5
    throw lost
  })
  await expect(sendRun(endRun({ ...record('8', 500), credited: 10 }))).rejects.toThrow()
  await sendRun(endRun({ ...record('8', 1800), credited: 15 }))
  await sendEndedRuns()
  expect([total, storedRuns()]).toEqual([33, []])
})

test("doesn't send a run until its positions can be read from the storage", async () => {
  const run = endRun(record('8', 30))
  const key = `originalArray:${run.id}:0`
  const positions = readStorage(key)
  removeStorage(key)
  await sendEndedRuns()
  expect(post).not.toHaveBeenCalled()
  writeStorage(key, positions)
  await sendEndedRuns()
  expect(post).toHaveBeenCalledOnce()
})

test('sends ended runs from an iPhone even while another run is unfinished', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  endRun(record('9', 30))
  record('8', 30)
  vi.mocked(addon.signSuccess).mockRejectedValue(lost)
  await offerToResumeRun(home)
  expect(post.mock.calls.map(([run]) => run!.activity_id)).toEqual(['9'])
  expect(storedRuns().map(({ match_id }) => match_id)).toEqual(['8'])
})

test.each([
  ['the app restarts', offerToResumeRun],
  ['another run begins', askToContinueRun],
] as const)('when %s, asks the user whether to continue the latest interrupted run or to send it', async (_, ask) => {
  record('8', 20)
  const run = record('8', 30)
  const answered = async (answer?: boolean) => {
    for (const left of storedRuns()) storeRun({ ...left, lastTimestamp: Date.now() / 1000 })
    const open = vi.fn()
    const asked = ask({ ...home, open })
    await vi.waitFor(() => answerQuestion(answer))
    await asked
    return open.mock.calls.length
  }
  // The back key closes the question without an answer.
  expect([await answered(), await answered(true)]).toEqual([0, 1])
  expect(storedRuns()[0]?.ended).toBeUndefined()
  expect(await answered(false)).toBe(0)
  await vi.waitFor(() => expect(storedRuns()).toEqual([]))
  expect(post.mock.lastCall![0]).toMatchObject({ time: run.time })
})

test('reads a run and its track that an older version of the app has stored', async () => {
  const at = (second: number) => ({
    latitude: 31.2,
    longitude: 122.9 + second / 1e4,
    timestamp: 1_800_000_000 + second,
  })
  const figures = { match_id: '8', walk_type: '2', distance: 0.6, time: 60, steps: '', lastTimestamp: 1_800_000_060 }
  const route = { points: [{ latitude: 31.2, longitude: 122.9, pass: false }] }
  const kept = [
    // A run without a route, and with a pause.
    { ...figures, catetype: 0, polyline: [{ points: [at(0), at(5)] }, { points: [at(50), at(55)] }] },
    // A run along a route. Its line on the map has fewer positions than the run.
    { ...figures, catetype: 1, polyline: [route, { points: [at(0)] }], passedPoints: [{}, {}] },
  ]
  const found = kept.map(older => {
    clearStorage()
    signIn(1)
    writeStorage('marathonOnlineData', older)
    if (older.catetype) writeStorage('originalArray', [at(0), at(5), at(10)])
    const [run] = storedRuns()
    const { fixes } = openTrack(run)
    return [run.match_id, run.distance, run.ncount, fixes.map(fix => fix.at), fixes.filter(fix => fix.starts).length]
  })
  expect(found).toEqual([
    ['8', 0.6, 0, [0, 5, 5, 10], 2],
    ['8', 0.6, 2, [0, 5, 10], 1],
  ])
})

test('resends a run less and less often while the servers are busy', async () => {
  vi.useFakeTimers()
  endRun(record('9', 30))
  endRun(record('8', 30))
  const busy = new HttpFailure('request:fail 您的网络异常，请联系客服', '您的网络异常，请联系客服')
  post.mockImplementation(async run => {
    // Each try takes longer than the wait before the next one.
    await new Promise(done => setTimeout(done, 15_000))
    throw run!.activity_id === '9' ? new Refusal('配速异常') : busy
  })
  void sendEndedRuns()
  await vi.advanceTimersByTimeAsync(60_000)
  // Opening the home page doesn't send refused runs again.
  void offerToResumeRun(home)
  await vi.advanceTimersByTimeAsync(3600_000)
  vi.useRealTimers()
  const sent = post.mock.calls.map(([run]) => run!.activity_id)
  expect(sent.filter(id => id === '9')).toHaveLength(1)
  expect(sent.length).toBeLessThan(10)
  // Only a refused run can be deleted.
  expect(overlays.shown.map(({ props }) => props)).toMatchObject([
    { content: expect.stringContaining('配速异常') as string, showCancel: true },
    { content: expect.stringContaining('请联系客服') as string, showCancel: false },
  ])
  answerQuestion(false)
  await vi.waitFor(() => expect(storedRuns()).toHaveLength(1))
  answerQuestion(true)
  post.mockResolvedValue({ code: 1, msg: '', data: 1 })
  await sendEndedRuns()
  expect(storedRuns()).toEqual([])
})

test('sends a run only while its owner is signed in', async () => {
  const run = endRun(record('8', 20))
  record('9', 10)
  openTrack(run).add(fixAt(99))
  signIn(2)
  expect(storedRuns()).toEqual([])
  await sendEndedRuns()
  await expect(sendRun(run)).rejects.toThrow(SignInNeeded)
  expect(post).not.toHaveBeenCalled()

  signIn(1)
  post.mockRejectedValueOnce(new Refusal('配速异常'))
  await sendEndedRuns()
  await vi.waitFor(() => answerQuestion(true))
  await sendEndedRuns()
  const { coordinate } = post.mock.lastCall![0] as { coordinate: string }
  expect((JSON.parse(atob(coordinate)) as object[][])[0]).toHaveLength(20)
  expect(storedRuns().map(({ match_id }) => match_id)).toEqual(['9'])
})

test("doesn't send a run if another user signs in while the app prepares it", async () => {
  endRun({ ...record('8', 30), credited: 10 })
  vi.mocked(addon.signSuccess).mockImplementationOnce(async () => (signIn(2), { user_kilometer: 10 }))
  await sendEndedRuns()
  signIn(1)
  vi.mocked(addon.signSuccess).mockResolvedValue({ user_kilometer: 10 })
  vi.mocked(fetchPhoneClockLeadMs).mockImplementationOnce(async () => (signIn(2), 0))
  await sendEndedRuns()
  expect(post).not.toHaveBeenCalled()

  signIn(1)
  // A late reply to an older session.
  post.mockRejectedValueOnce(new SignInNeeded())
  await sendEndedRuns()
  await offerToResumeRun(home)
  expect(storedRuns()).toEqual([])
})
