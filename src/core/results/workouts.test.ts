import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ask } from '@/platform/dialogs'
import { HttpFailure, request } from '@/platform/http'
import { clearStorage, writeStorage } from '@/platform/storage'
import { isWorkingOut } from '../session/auth-guard'
import { storedWorkouts, storeWorkout } from '../runs/stored'
import { offerToResumeWorkout } from './workout'
import { startSession } from '../session/session'
import { hasUnsentResults, sendInBackground } from '.'

vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: vi.fn() }))
/** What the page of the run remembers of its result, though the page isn't drawn yet. */
let kept = {}
vi.mock('@/platform/pages', async original => ({
  ...(await original<object>()),
  pageStack: {
    value: [
      {
        get kept() {
          return { kept }
        },
      },
    ],
  },
}))
vi.mock(import('@/platform/dialogs'), async original => ({ ...(await original()), ask: vi.fn() }))
vi.mock(import('../session/auth-guard'), async original => ({
  ...(await original()),
  leadToSignIn: vi.fn(),
  isOccupied: () => false,
  isWorkingOut: vi.fn(() => false),
}))

/** What the servers have saved. */
let saved: { title: string; km: number; minutes: number; kcal: number }[] = []
/** Positions of the run that the servers measure just now, in metres. */
let positions: number[] = []
/** Ids of the saved results, where they aren't simply 1, 2, 3. */
let ids: number[] = []
/** Seconds of the unfinished walk that the servers have stored; 0 without one. */
let walk = 0
/** What happens to the next results that are sent. */
let fates: ('lost before' | 'lost after' | 'refused')[] = []
/** Results from the user's other phone. They arrive just after the next result that this phone sends. */
let others: typeof saved = []

beforeEach(() => {
  vi.useFakeTimers({ now: 1_800_000_000_000 })
  saved = []
  positions = []
  ids = []
  fates = []
  others = []
  walk = 0
  startSession({ id: 1 }, 'a')
  vi.mocked(isWorkingOut).mockReturnValue(false)
  // Unless a test says otherwise, the user doesn't continue an interrupted workout.
  vi.mocked(ask).mockReset().mockResolvedValue(false)
  vi.mocked(request).mockImplementation(async ({ url, data = {} }) => {
    const answer = (data: unknown, code = 1) => ({ statusCode: 200, header: {}, data: { code, msg: '配速异常', data } })
    const { lng, type, time, step, ...fields } = data as Record<string, string>
    if (url.endsWith('v1/Outdoor/saveCoordinate')) {
      positions = [...(type === 'bind' ? [] : positions), Number(lng)]
      return answer({
        distance: (Math.max(...positions) - Math.min(...positions)) / 1000,
        speed: '6’00',
        kilocalorie: positions.length,
      })
    }
    if (url.endsWith('v2/Outdoor/saveCoordinate'))
      return answer({ time: (walk = Number(time) || walk), step: walk && 1000 })
    if (url.endsWith('myVital')) return answer([{ heats: saved.reduce((sum, { kcal }) => sum + kcal, 0) }])
    if (url.endsWith('myRecode'))
      return answer({
        data: [
          {
            record: saved.map(({ title, minutes, kcal }, id) => ({
              id: ids[id] ?? id + 1,
              title,
              sports_timenum: minutes,
              sports_heats: kcal,
            })),
          },
        ],
      })
    if (!/saveHistory$|saveTreadmill$/.test(url)) return answer({})
    const fate = fates.shift()
    if (fate === 'refused') return answer(null, 0)
    if (fate !== 'lost before') {
      const { sports_name: title = '', sports_num = '0', sports_timenum, sports_heats = '0' } = fields
      saved.push({
        title,
        km: Number(sports_num),
        minutes: Number(sports_timenum ?? time) / 60,
        kcal: Number(sports_heats),
      })
      walk = 0
    }
    saved.push(...others.splice(0))
    if (fate) throw new HttpFailure('request:fail 网络连接超时')
    return answer(saved.length)
  })
})
afterEach(() => {
  clearStorage()
  vi.useRealTimers()
})

async function settle(seconds: number) {
  for (const part of [0, 1, seconds]) {
    await vi.advanceTimersByTimeAsync(part * 1000)
    await vi.dynamicImportSettled()
  }
}

const position = (at: number, type?: 'bind') => ({ type, lng: at * 10, lat: 1, time: at, step: 0 })
/** A run that was measured for its first half, until the network failed. */
const run = (began: number, more = {}) => ({
  id: began,
  owner: 1,
  path: 'pages/sport/runStart',
  query: { model: '开始跑步' },
  run: {
    ...{ began, earlier: { kilometres: 0, calories: 0 }, distanceNum: '0.50', pace: "6'00''", calories: 30 },
    ...{ goal: { targetKey: 0, targetTime: '' }, clock: { passed: 360_000 }, uploadType: 'msg' },
    waiting: Array.from({ length: 50 }, (_, at) => position(51 + at)),
    ...more,
  },
})
const steps = (path: string, more = {}) => ({
  id: 7,
  owner: 1,
  path,
  query: {},
  run: { seconds: 600, time: 600, steps: 1000, isTakenUp: true, ...more },
})
/** Starts the app again. The user doesn't continue the interrupted workouts, so they are saved. */
const saveAll = () => offerToResumeWorkout({ isOnTop: () => true, open: vi.fn() })

it.each([
  ['a run', run(5), 1],
  ['a treadmill workout', steps('pages/sport/treadmill'), 0.65],
  ['a walk', steps('pages/onlineMarathon/walkAndroid'), 0],
])('saves %s only once, even if a request or a reply gets lost', async (_, workout, km) => {
  for (const fate of ['lost before', 'lost after', 'refused'] as const) {
    saved = []
    positions = [0, 500]
    writeStorage('measuredWorkout', workout.id)
    storeWorkout(workout)
    fates = [fate, fate]
    if (fate === 'refused') vi.mocked(ask).mockResolvedValueOnce(false).mockResolvedValue(true)
    await saveAll()
    await settle(600)
    expect([fate, saved.map(row => row.km), hasUnsentResults(), storedWorkouts()]).toEqual([fate, [km], false, []])
    vi.mocked(ask).mockResolvedValue(false)
  }
})

it.each([
  ['a request for one of them gets lost', { id: 8, isTakenUp: false }, 'lost before', 0],
  ['the servers have a part of the longer one', { id: 6, isTakenUp: true }, undefined, 840],
] as const)('saves each of two walks only once, even if %s', async (_, { id, isTakenUp }, fate, left) => {
  const page = 'pages/onlineMarathon/walkAndroid'
  storeWorkout(steps(page, { isTakenUp: false }))
  storeWorkout({ ...steps(page, { isTakenUp, time: 900 }), id })
  if (fate) fates = [fate]
  walk = left
  await saveAll()
  await settle(600)
  expect([saved.map(row => row.minutes), hasUnsentResults()]).toEqual([[10, 15], false])
})

it("finds the id of a saved run in the user's list if the servers' reply gets lost", async () => {
  saved = [{ title: '户外跑步 0.50公里', km: 0.5, minutes: 6, kcal: 30 }]
  ids = [9, 2]
  fates = ['lost after']
  writeStorage('measuredWorkout', 5)
  storeWorkout(run(5, { waiting: [] }))
  kept = { time: 5, isSent: true }
  await saveAll()
  await settle(60)
  expect(kept).toMatchObject({ saved: { id: 2 } })
})

it("saves a workout only once, even if the user's other phone saves a result at the same time", async () => {
  storeWorkout(steps('pages/sport/treadmill'))
  fates = ['lost after']
  others = [{ title: '新年百里跑', km: 8, minutes: 50, kcal: 560 }]
  await saveAll()
  await settle(600)
  expect(saved).toHaveLength(2)
})

it('sends stored runs to the servers one at a time, and not while the user is working out', async () => {
  storeWorkout(run(5, { distanceNum: '0.00', waiting: [position(0, 'bind'), position(30), position(60)] }))
  storeWorkout(run(6))
  // Another user's run is never sent in this user's name.
  storeWorkout({ ...run(7), owner: 2 })
  writeStorage('measuredWorkout', 6)
  positions = [0, 500]
  vi.mocked(isWorkingOut).mockReturnValue(true)
  await saveAll()
  await settle(60)
  expect([saved, positions]).toEqual([[], [0, 500]])
  vi.mocked(isWorkingOut).mockReturnValue(false)
  await settle(60)
  expect(saved.map(({ km }) => km)).toEqual([1, 0.6])
})

it.each([
  ['a run', run(5), 1],
  ['a walk', steps('pages/onlineMarathon/walkAndroid', { isTakenUp: false }), 0],
])('stops sending %s when another user signs in', async (_, workout, km) => {
  const answer = vi.mocked(request).getMockImplementation()!
  let told = 0
  vi.mocked(request).mockImplementation(async sent => {
    if (sent.url.endsWith('Outdoor/saveCoordinate') && !told++) startSession({ id: 2 }, 'b')
    return answer(sent)
  })
  positions = [0, 500]
  writeStorage('measuredWorkout', workout.id)
  storeWorkout(workout)
  await saveAll()
  await settle(60)
  expect([told, saved]).toEqual([1, []])
  startSession({ id: 1 }, 'a')
  await settle(60)
  expect([saved.map(row => row.km), hasUnsentResults()]).toEqual([[km], false])
})

it('sends workouts that an older version stored, unless the servers already have them', async () => {
  sendInBackground('treadmill', { km: '1.30', time: '720', power: '91.00' })
  await settle(60)
  expect(saved).toMatchObject([{ km: 1.3, kcal: 91 }])
  saved = [{ title: '户外跑步 0.50公里', km: 0.5, minutes: 6, kcal: 30 }]
  storeWorkout(run(5, { sent: true, waiting: [] }))
  await saveAll()
  await settle(60)
  expect([saved.length, hasUnsentResults()]).toEqual([1, false])
})
