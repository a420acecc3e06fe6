import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ask, type Question } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { getLocation, LocationFailure } from '@/platform/location'
import { clearStorage } from '@/platform/storage'
import { addon } from '../api/addon'
import { v1 } from '../api/v1'
import { Refusal, SignInNeeded } from '../api/failures'
import { refusedReports, waitingHelpCall, waitingReportCount } from './field-report-store'
import { updateHelpCallPlace, sendReport, sendReports } from './field-reports'
import { showHelpCall } from './help-call-notice'
import { startSession, expireSession } from '../session/session'
import { uploadTo } from '../content/uploads'

vi.mock('../api/addon', () => {
  const names = ['playerReport', 'emergencyAdd', 'SOS']
  const posts = Object.fromEntries(names.map(name => [name, { reply: vi.fn() }]))
  return { addon: { ...posts, violationRecord: vi.fn(), matchInfo: vi.fn() } }
})
vi.mock('../api/v1', () => ({ v1: { homeIndex: vi.fn(async () => ({})) } }))
vi.mock('../content/uploads', () => ({ uploadTo: vi.fn() }))
vi.mock('@/platform/files', () => ({ readFile: async () => new Blob() }))
vi.mock('@/platform/dialogs', async original => ({ ...(await original<object>()), ask: vi.fn() }))
vi.mock('@/platform/location', async original => ({
  ...(await original<object>()),
  getLocation: vi.fn(async () => ({ coords: { longitude: 122.95, latitude: 31.25 } })),
}))

const violations = vi.mocked(addon.playerReport.reply)
const emergencies = vi.mocked(addon.emergencyAdd.reply)
const help = vi.mocked(addon.SOS.reply)
const list = vi.mocked(addon.violationRecord)
const race = vi.mocked(addon.matchInfo)
const question = vi.mocked(ask)
const upload = vi.fn<ReturnType<typeof uploadTo>>()

const violation = { match_id: '6', per_type: 1, player_num: 'a1031', vio_content: '没有佩戴号码布' }
/** The same violation, reported on an earlier day. */
const known = { ...violation, id: 4, publisher_id: 7, player_num: 'A1031' }
const emergency = { match_id: '6', event_content: '选手晕倒', assist_num: '5' }
const call = { match_id: 6, lng: 122.8, lat: 31.2, address: '白鹭桥' }
const video = { kind: 'video' as const, path: 'file:///kept/1/film.mp4' }

const lost = new HttpFailure('request:fail')
const no = new Refusal('现在没有医疗人员在岗')
const yes = { code: 1, msg: '已收到', data: null }
const never = new Promise<never>(() => {})
const minutes = (count: number) => vi.advanceTimersByTimeAsync(count * 60_000)
/** The notice that the caller reads now. */
const notice = () => question.mock.lastCall?.[0] as Question | undefined

const signIn = (token: string) => startSession({ id: 7 }, token)

let start = Date.parse('2026-12-24T01:12:00Z')
const onLine = vi.spyOn(navigator, 'onLine', 'get')

beforeEach(() => {
  vi.useFakeTimers({ now: ++start })
  onLine.mockReturnValue(true)
  clearStorage()
  signIn('token')
  for (const post of [violations, emergencies, help]) post.mockReset().mockResolvedValue(yes)
  list.mockReset().mockResolvedValue({ data: [known] })
  race.mockReset().mockResolvedValue({ game_status: '3' })
  // Questions stay unanswered.
  question.mockReset().mockResolvedValue(undefined)
  upload.mockReset().mockImplementation(async path => ({ url: `/${path.split('/').at(-1)}`, fullurl: '' }))
  vi.mocked(uploadTo).mockReturnValue(upload)
})

// Planned retries find no reports any more.
afterEach(async () => {
  clearStorage()
  dispatchEvent(new Event('online'))
  await minutes(2)
})

test.each([
  ['the request got lost', [], 2],
  ['only the reply got lost', [{ ...known, id: 5 }], 1],
  ['the request got lost, and another user has reported the same', [{ ...known, id: 5, publisher_id: 8 }], 2],
])('delivers a report exactly once if %s', async (_, arrived, posts) => {
  violations.mockRejectedValueOnce(lost)
  expect(await sendReport('violation', violation)).toBeUndefined()
  expect(waitingReportCount()).toBe(1)
  list.mockResolvedValue({ data: [known, ...arrived] })
  await minutes(1)
  expect(waitingReportCount()).toBe(0)
  expect(violations).toHaveBeenCalledTimes(posts)
})

test('sends the video of an emergency, however long the network was down', async () => {
  const requests = [upload, vi.mocked(v1.homeIndex)]
  for (const request of requests) request.mockRejectedValue(lost)
  await sendReport('emergency', emergency, [video])
  await minutes(10)
  for (const request of requests) request.mockResolvedValue({ url: '/film.mp4', fullurl: '' })
  await minutes(1)
  expect(emergencies.mock.calls.map(([fields]) => fields)).toMatchObject([{ video: '' }, { video: '/film.mp4' }])
})

test('if the servers refuse a report at a later try, stores it so that the user can correct it', async () => {
  violations.mockRejectedValueOnce(no)
  await expect(sendReport('violation', violation)).rejects.toThrow(no)
  expect(refusedReports()).toEqual([])
  violations.mockRejectedValueOnce(lost).mockRejectedValueOnce(no)
  await sendReport('violation', violation)
  await minutes(10)
  expect(refusedReports()).toMatchObject([{ fields: violation, refusal: no.message }])
  expect([waitingReportCount(), violations.mock.calls.length]).toEqual([0, 3])
})

/** The servers' reply to each try, the title of the last notice, and the number of reports that are left. */
test.each<[string, (typeof lost | typeof no | SignInNeeded | typeof yes)[], string | undefined, number]>([
  ['arrives', [yes], 'SOS已经发出', 0],
  ['the servers refuse', [no, no, no, no, no, no, no], 'SOS没有成功', 1],
  ['the servers refuse at first', [no, no, yes], 'SOS已经发出', 0],
  ['gets no reply', [lost, lost, lost, lost, lost, lost, lost], 'SOS还没有发出', 1],
  ['gets no reply at first', [lost, lost, yes], 'SOS已经发出', 0],
  ['needs a new sign-in', [new SignInNeeded()], 'SOS还没有发出', 1],
])('shows the user the state of a call for help that %s', async (_, answers, title, left) => {
  for (const answer of answers)
    if (answer instanceof Error) help.mockRejectedValueOnce(answer)
    else help.mockResolvedValueOnce(answer)
  const words = await sendReport('sos', call)
  expect(words).toBe(answers[0] === yes ? yes.msg : undefined)
  await vi.advanceTimersByTimeAsync(55_000)
  expect([notice()?.title, waitingReportCount()]).toEqual([title, left])
})

test('until the race is over, resends a call for help that the servers refuse', async () => {
  help.mockRejectedValue(no)
  race.mockRejectedValueOnce(lost)
  await sendReport('sos', call)
  await minutes(1)
  expect(waitingReportCount()).toBe(1)
  race.mockResolvedValue({ game_status: '4' })
  await minutes(1)
  expect([notice(), waitingReportCount()]).toMatchObject([{ title: 'SOS没有送达', confirmText: '拨打120' }, 0])
})

test('resends a call for help if the servers were busy', async () => {
  const busy = new HttpFailure('request:fail', '系统繁忙，请稍后再试')
  help.mockRejectedValueOnce(busy)
  upload.mockRejectedValueOnce(busy)
  help.mockRejectedValueOnce(busy)
  expect(await sendReport('sos', call)).toBeUndefined()
  expect(notice()?.confirmText).toBe('知道了')
  void sendReport('violation', violation, [video])
  await vi.advanceTimersByTimeAsync(15_000)
  expect(notice()?.confirmText).toBe('拨打120')
  await minutes(1)
  expect(help).toHaveBeenCalledTimes(3)
  expect(violations).toHaveBeenCalledWith({ ...violation, image: '', videos: '/film.mp4' })
  expect(waitingReportCount()).toBe(0)
})

test("after the next sign-in, sends only the user's latest call for help", async () => {
  help.mockRejectedValueOnce(lost).mockRejectedValueOnce(new SignInNeeded())
  await sendReport('sos', call)
  const here = { ...call, lng: 122.9 }
  await sendReport('sos', here)
  expect(waitingReportCount()).toBe(1)
  expireSession()
  await minutes(9)
  signIn('next token')
  await minutes(1)
  expect(waitingReportCount()).toBe(0)
  expect(help.mock.calls.slice(2)).toEqual([[{ ...here, address: '白鹭桥（09:12发出）' }]])
})

test.each([
  ['the user still needs help', true, 1],
  ['the user no longer needs help', false, 0],
  ["the user doesn't answer", undefined, 1],
])('sends an old call for help unless the user no longer needs help: %s', async (_, answer, sent) => {
  onLine.mockReturnValue(false)
  await sendReport('sos', call)
  await minutes(20 * 60)
  onLine.mockReturnValue(true)
  question.mockResolvedValueOnce(answer)
  void sendReports()
  await vi.advanceTimersByTimeAsync(0)
  expect(question.mock.calls.length).toBeGreaterThan(1)
  if (answer === undefined) expect(help).not.toHaveBeenCalled()
  await minutes(2)
  expect(help).toHaveBeenCalledTimes(sent)
  if (sent) expect(help).toHaveBeenCalledWith({ ...call, lng: 122.95, lat: 31.25, address: '（12月24日09:12发出）' })
  expect(waitingReportCount()).toBe(0)
})

test("sends a call for help only after the caller's position is known", async () => {
  vi.mocked(getLocation).mockRejectedValueOnce(new LocationFailure(1))
  await sendReport('sos', { match_id: 6, lng: '', lat: '', address: '' })
  expect([notice()?.title, waitingReportCount(), help.mock.calls]).toEqual(['SOS还没有发出', 1, []])
  await vi.advanceTimersByTimeAsync(11_000)
  expect(help.mock.calls).toEqual([[{ match_id: 6, lng: 122.95, lat: 31.25, address: '' }]])
})

test('corrects the position of a call for help even after the call was sent', async () => {
  const found = { match_id: 6, lng: 122.9, lat: 31.3, address: '' }
  help.mockRejectedValueOnce(lost)
  await sendReport('sos', call)
  await updateHelpCallPlace(found)
  expect(help).toHaveBeenCalledTimes(1)
  await vi.advanceTimersByTimeAsync(11_000)
  expect(help).toHaveBeenLastCalledWith(found)
  await updateHelpCallPlace({ ...found, lng: 122.8 })
  expect(help).toHaveBeenLastCalledWith({ ...found, lng: 122.8 })
})

test("doesn't send a doctor to an earlier place of a caller who has called again from another", async () => {
  await sendReport('sos', call)
  help.mockRejectedValueOnce(lost)
  await updateHelpCallPlace({ ...call, lng: 122.7 })
  await vi.advanceTimersByTimeAsync(5000)
  const here = { ...call, lng: 122.9 }
  await sendReport('sos', here)
  await minutes(1)
  expect(help).toHaveBeenLastCalledWith(here)
})

test('sends calls for help before other reports', async () => {
  upload.mockReturnValue(never)
  onLine.mockReturnValue(false)
  for (const [kind, fields, files] of [
    ['violation', violation, [video]],
    ['emergency', emergency, [video]],
    ['sos', call, []],
  ] as const)
    await sendReport(kind, fields, [...files])
  onLine.mockReturnValue(true)
  void sendReports()
  await vi.advanceTimersByTimeAsync(30_000)
  expect(help.mock.invocationCallOrder[0]).toBeLessThan(emergencies.mock.invocationCallOrder[0]!)
  expect(emergencies).toHaveBeenCalledWith({ ...emergency, image: '', video: '' })
  expect(waitingReportCount()).toBe(2)
})

test("doesn't send a user's report while another user is signed in", async () => {
  upload.mockImplementationOnce(() => new Promise(done => setTimeout(done, 30_000, { url: '/film.mp4', fullurl: '' })))
  void sendReport('violation', violation, [video])
  await vi.advanceTimersByTimeAsync(20_000)
  startSession({ id: 8 }, 'another token')
  await minutes(1)
  expect(violations).not.toHaveBeenCalled()
  signIn('next token')
  await vi.advanceTimersByTimeAsync(0)
  expect([violations.mock.calls.length, waitingReportCount()]).toEqual([1, 0])
})

test.each([
  ['succeeds', undefined, ['', '/film.mp4']],
  ['is refused', new Refusal('文件太大'), ['']],
  ['fails every time', lost, ['']],
])('sends the text of an emergency report without waiting for its video: the upload %s', async (_, failure, videos) => {
  if (failure) upload.mockRejectedValue(failure)
  expect(await sendReport('emergency', emergency, [video])).toBe(yes.msg)
  await minutes(5)
  expect(emergencies.mock.calls.map(([fields]) => fields?.video)).toEqual(videos)
  if (!failure) expect(emergencies.mock.lastCall?.[0]).toMatchObject({ assist_num: '0' })
  expect(waitingReportCount()).toBe(0)
})

test.each([
  ['not withdrawn', undefined, 2],
  ['withdrawn', false, 1],
])('resends a call for help that got no reply, unless the caller withdraws it: %s', async (_, answer, sent) => {
  help.mockReturnValueOnce(never)
  question.mockResolvedValueOnce(answer).mockResolvedValueOnce(true)
  void sendReport('sos', call)
  await vi.advanceTimersByTimeAsync(16_000)
  expect([help.mock.calls.length, waitingReportCount()]).toEqual([sent, 0])
  // The phone finds its exact position only now. If the call was withdrawn, sending it would call help again.
  await updateHelpCallPlace({ ...call, lng: 122.9 })
  expect(help).toHaveBeenCalledTimes(answer === false ? sent : sent + 1)
})

test("doesn't tell a caller who has just withdrawn their call for help that it will be sent", async () => {
  help.mockReturnValue(never)
  question.mockResolvedValueOnce(false).mockResolvedValueOnce(true)
  void sendReport('sos', call)
  showHelpCall(waitingHelpCall()!)
  await vi.advanceTimersByTimeAsync(11_000)
  expect([question.mock.calls.length, waitingReportCount()]).toEqual([2, 0])
})
