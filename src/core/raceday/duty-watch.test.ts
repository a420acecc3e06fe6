import { beforeEach, expect, test, vi } from 'vitest'
import { ask, overlays } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { getLocation } from '@/platform/location'
import { clearStorage } from '@/platform/storage'
import { addon } from '../api/addon'
import { Refusal } from '../api/failures'
import { startSession, expireSession } from '../session/session'

vi.mock('../api/addon', () => ({ addon: { homePageInformation: vi.fn() } }))
vi.mock('@/platform/dialogs', async original => ({ ...(await original<object>()), ask: vi.fn() }))
vi.mock('@/platform/location', async original => ({
  ...(await original<object>()),
  getLocation: vi.fn(async () => ({ coords: { longitude: 122.95, latitude: 31.25 } })),
}))

vi.useFakeTimers()
const { storeAndAnnounceTask, excludeFromWatch, watchRacesForTasks } = await import('./duty-watch')

const task = vi.mocked(addon.homePageInformation)
const marshal = { id: 4, no_status: '1', content: '守住路口', medical_identity: 0 }
const doctor = { ...marshal, content: '在医疗点待命', medical_identity: '1' }
const never = new Promise<never>(() => {})
const hidden = vi.spyOn(document, 'hidden', 'get')
const seconds = (count: number) => vi.advanceTimersByTimeAsync(count * 1000)

let race = 0
beforeEach(() => {
  clearStorage()
  startSession({ id: 7 }, 'token')
  hidden.mockReturnValue(false)
  vi.mocked(ask).mockReset().mockReturnValue(never)
  vi.mocked(getLocation).mockClear()
  task.mockReset().mockResolvedValue(doctor)
  watchRacesForTasks([String(++race)])
})

test.each<[string, () => unknown, number, number]>([
  ['a doctor', () => {}, 10, 2],
  ['a marshal', () => task.mockResolvedValue(marshal), 2, 0],
  ['a doctor whose phone is locked', () => hidden.mockReturnValue(true), 2, 2],
  [
    'a doctor who gets a call while the phone is locked',
    () => (hidden.mockReturnValue(true), task.mockResolvedValue({ ...doctor, id: 5 })),
    2,
    2,
  ],
  ['a doctor whose duty is over', () => task.mockRejectedValue(new Refusal('您不是本场工作人员')), 2, 2],
  ['a doctor who gets no reply', () => task.mockReturnValue(never), 1, 0],
  ['a doctor without a network', () => task.mockRejectedValue(new HttpFailure('request:fail')), 10, 2],
  ['a doctor whose open page loads the tasks itself', () => excludeFromWatch({ match: String(race) }), 0, 0],
  ['a doctor whose session has expired', expireSession, 0, 0],
])('checks for new tasks at the right intervals for %s', async (_, change, times, places) => {
  await seconds(0)
  expect(task).toHaveBeenCalledTimes(1)
  void change()
  await seconds(12)
  task.mockClear()
  vi.mocked(getLocation).mockClear()
  await seconds(120)
  expect([task.mock.calls.length, vi.mocked(getLocation).mock.calls.length]).toEqual([times, places])
})

test("doesn't send a doctor's position to another race where they are only a marshal", async () => {
  task.mockImplementation(async fields => (fields?.match_id === 'other' ? marshal : doctor))
  watchRacesForTasks([String(race), 'other'])
  await seconds(120)
  const told = task.mock.calls.flatMap(([fields]) => (fields?.lng ? fields.match_id : []))
  expect(new Set(told)).toEqual(new Set([String(race)]))
})

test('asks a doctor only once to view a call for help, even if the caller moves', async () => {
  await seconds(12)
  vi.mocked(ask).mockClear()
  for (const content of ['陈哲需要医疗救助，白鹭桥', '陈哲需要医疗救助，文津桥']) {
    task.mockResolvedValue({ ...doctor, id: 5, content })
    await seconds(12)
  }
  expect(vi.mocked(ask).mock.calls).toMatchObject([[{ title: '新任务', content: '陈哲需要医疗救助，文津桥' }]])
})

test('announces a missed task to a marshal who returns to the app', async () => {
  task.mockResolvedValue(marshal)
  await seconds(12)
  hidden.mockReturnValue(true)
  task.mockResolvedValue({ ...marshal, id: 5 })
  await seconds(70)
  hidden.mockReturnValue(false)
  document.dispatchEvent(new Event('visibilitychange'))
  await seconds(0)
  expect(overlays.toast?.text).toBe('新任务：守住路口')
})

test("doesn't announce an earlier call for help again when a doctor goes back to it after a newer one", async () => {
  await seconds(0)
  vi.mocked(ask).mockResolvedValue(false)
  dispatchEvent(new Event('pointerdown'))
  // Another doctor hands over task 7 later, though it is older than task 8. In the end, task 8 comes back as a new one.
  for (const id of [8, 7, 8, doctor.id, 8]) {
    storeAndAnnounceTask(String(race), { ...doctor, id, content: `任务${id}` }, { isSeen: true })
    await seconds(0)
  }
  expect(vi.mocked(ask).mock.calls.map(([{ content }]) => content)).toEqual(['任务8', '任务7', '任务8'])
})

test('asks a doctor about a call for help that was loaded just after they locked the phone', () => {
  const call = { ...doctor, id: 9, content: '陈哲需要医疗救助' }
  dispatchEvent(new Event('pointerdown'))
  for (const isLocked of [true, false]) {
    hidden.mockReturnValue(isLocked)
    storeAndAnnounceTask('first task', call, { isSeen: true })
  }
  expect(vi.mocked(ask).mock.calls).toMatchObject([[{ content: call.content }]])
})
