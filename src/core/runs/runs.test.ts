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
import { endRun, offerToResumeRun, sendEndedRuns, settleRun } from './unfinished'

vi.mock('../api/v1', () => ({ v1: { saveCoordinateHistory: { reply: vi.fn() }, homeIndex: vi.fn(async () => ({})) } }))
vi.mock('../api/phone-clock', () => ({ fetchPhoneClockLeadMs: vi.fn(async () => 0) }))
vi.mock('../api/addon', () => ({ addon: { omMatchFinish: vi.fn(), signSuccess: vi.fn() } }))
const post = vi.mocked(v1.saveCoordinateHistory.reply)
const asked = vi.mocked(addon.omMatchFinish)

const signIn = (id: number) => startSession({ id }, `token ${id}`)
const fixAt = (at: number): Fix => ({ latitude: 31.2, longitude: 122.9 + at / 1e4, time: 1_800_000_000 + at, at })

const home = { open: vi.fn(), isOnTop: () => true }
const answerQuestion = (answer: boolean) => overlays.shown[0]!.close(answer)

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

test('a long track is read back as it was, and a new position writes a small part of it', () => {
  const run = record('8', 250)
  expect(openTrack(run).fixes).toEqual(Array.from({ length: 250 }, (_, at) => fixAt(at)))
  expect(readStorage<Fix[]>(`originalArray:${run.id}:2`)).toHaveLength(50)
})

test('stretches are sent apart where a pause was, and as one along a route', () => {
  const fixes: Fix[] = [fixAt(0), fixAt(1), { ...fixAt(9), starts: true }]
  const sent = (isRoute: boolean) => JSON.parse(atob(trackText(fixes, isRoute))) as object[][]
  expect(sent(false).map(({ length }) => length)).toEqual([2, 1])
  expect(sent(true).map(({ length }) => length)).toEqual([3])
  expect(sent(true)[0]![0]).toEqual({ lat: 31.2, lng: 122.9, time: 1_800_000_000 })
})

test('a run is sent with the times of the servers, however the phone is set', async () => {
  vi.mocked(fetchPhoneClockLeadMs).mockResolvedValueOnce(3_600_000)
  await sendRun(endRun(record('8', 2)))
  const track = JSON.parse(atob(String(post.mock.calls[0]![0]!.coordinate))) as { time: number }[][]
  expect(track[0]!.map(({ time }) => time)).toEqual([0, 1].map(at => fixAt(at).time - 3600))
})

const lost = new HttpFailure('request:fail')
const outcomes: [string, boolean, () => unknown, number, unknown][] = [
  ['taken', false, () => {}, 0, undefined],
  ['refused', false, () => post.mockRejectedValue(new Refusal('配速异常')), 1, Refusal],
  ['lost', false, () => post.mockRejectedValue(lost), 1, HttpFailure],
  ['-1 of a free run', false, () => post.mockResolvedValue({ code: -1, msg: '不行', data: null }), 1, Refusal],
  ['-1 along a route', true, () => post.mockResolvedValue({ code: -1, msg: '', data: null }), 0, undefined],
]
test.each(outcomes)('an upload that is %s', async (_, isRoute, answer, left, failure) => {
  const run = endRun(record('9', 30, isRoute))
  answer()
  if (failure) await expect(sendRun(run)).rejects.toThrow(failure as typeof Error)
  else await sendRun(run)
  expect(storedRuns()).toHaveLength(left)
  expect(openTrack(run).fixes).toHaveLength(left ? 30 : 0)
  expect(post.mock.lastCall![0]).toMatchObject({ activity_id: '9', time: 30, ncount: isRoute ? 4 : '' })
})

test('after a lost reply it is looked for before it is sent again', async () => {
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

test('a run arrives though nobody can say what the servers have of it', async () => {
  const run = endRun({ ...record('8', 1800), credited: 10 })
  vi.mocked(addon.signSuccess).mockRejectedValue(lost)
  await sendRun(run)
  expect(storedRuns()).toEqual([])
})

test('where runs are added up, one whose reply got lost is known by its kilometres, and no other is taken for it', async () => {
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

test('a run of a few metres that never reached the servers is not taken for one that has arrived', async () => {
  vi.mocked(addon.signSuccess).mockResolvedValue({ user_kilometer: '10.00' })
  post.mockRejectedValueOnce(lost)
  const run = endRun({ ...record('8', 4), credited: 10 })
  await expect(sendRun(run)).rejects.toThrow()
  await sendRun(storedRuns()[0]!)
  expect(post).toHaveBeenCalledTimes(2)
})

test('the next run of such an event goes only once it is known whether the one before has arrived', async () => {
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

test('a run whose positions can’t be read yet is left alone, and sent once they can', async () => {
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

test('one that an iPhone keeps for later holds up no other, also when its event can’t be asked about', async () => {
  vi.spyOn(navigator, 'userAgent', 'get').mockReturnValue('iPhone')
  endRun(record('9', 30))
  record('8', 30)
  vi.mocked(addon.signSuccess).mockRejectedValue(lost)
  await offerToResumeRun(home)
  expect(post.mock.calls.map(([run]) => run!.activity_id)).toEqual(['9'])
  expect(storedRuns().map(({ match_id }) => match_id)).toEqual(['8'])
})

test.each([
  ['the app opens again', offerToResumeRun],
  ['another one begins', settleRun],
] as const)('when %s, a run that broke off goes on only when asked for, or is sent as it was', async (_, ask) => {
  const run = record('8', 30)
  const answered = async (answer: boolean) => {
    for (const left of storedRuns()) storeRun({ ...left, lastTimestamp: Date.now() / 1000 })
    const open = vi.fn()
    const asked = ask({ ...home, open })
    await vi.waitFor(() => answerQuestion(answer))
    await asked
    return open.mock.calls.length
  }
  expect(await answered(true)).toBe(1)
  expect(storedRuns()[0]?.ended).toBeUndefined()
  expect(await answered(false)).toBe(0)
  await vi.waitFor(() => expect(storedRuns()).toEqual([]))
  expect(post.mock.lastCall![0]).toMatchObject({ time: run.time })
})

test('a run that an older app has left is taken up with its way', async () => {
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

test('what the servers have no time for goes ever more seldom, what they refuse only for whoever asks', async () => {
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

test('what was ended is sent as it was then, by itself and by its owner alone', async () => {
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

test('one that is on its way when somebody else signs in waits for its owner, and then for nothing more', async () => {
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
