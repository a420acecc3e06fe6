import { beforeEach, expect, test, vi } from 'vitest'
import { request } from './http'
import { phonePositions, setPositionSource, type Position } from './location'
import { startSteps } from './sensors'
import { createStepUploader } from './step-uploader'

vi.mock('./http', () => ({ request: vi.fn() }))
vi.mock('./sensors', () => ({ startSteps: vi.fn(), stopSteps: vi.fn() }))

const sent = () => vi.mocked(request).mock.calls.map(([{ url }]) => Object.fromEntries(new URL(url).searchParams))
let move: (position: Position) => void
const step = (count: number) => vi.mocked(startSteps).mock.lastCall![0](count)
const place = (longitude: number): Position => ({ coords: { latitude: 31, longitude, accuracy: 5 }, timestamp: 0 })

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(request)
    .mockReset()
    .mockResolvedValue({ statusCode: 200, header: {}, data: { code: 1 } })
  setPositionSource({ ...phonePositions, watch: (_, found) => ((move = found), () => (move = () => {})) })
})

test('regularly sends steps, time and position of a resumed workout, but not during a pause', async () => {
  const onResult = vi.fn()
  const onAccuracy = vi.fn()
  const uploader = createStepUploader({ onResult, onAccuracy })
  uploader.start('http://city/save?type=msg&state=0', () => 'token', 100, 60, 5000, true)
  move(place(122))
  step(12)
  await vi.advanceTimersByTimeAsync(5000)
  expect(sent()).toEqual([{ type: 'msg', state: '0', time: '65', step: '112', lng: '122', lat: '31' }])
  expect(vi.mocked(request).mock.lastCall![0].header).toEqual({ token: 'token' })
  expect(onResult).toHaveBeenCalledWith({ detail: { data: '{"code":1}', stepCount: 112 } })

  // Nothing is sent without a new position that is exact enough, nor during a pause.
  move({ coords: { latitude: 31, longitude: 122.01, accuracy: 800 }, timestamp: 0 })
  expect(onAccuracy.mock.calls).toEqual([[5], [800]])
  await vi.advanceTimersByTimeAsync(5000)
  uploader.pause()
  await vi.advanceTimersByTimeAsync(60_000)
  expect(sent()).toHaveLength(1)

  uploader.resume()
  step(3)
  move(place(123))
  await vi.advanceTimersByTimeAsync(5000)
  expect(sent()[1]).toMatchObject({ time: '75', step: '115', lng: '123' })
})

test("after an interruption, sends the step counts that couldn't be sent before, oldest first", async () => {
  vi.mocked(request).mockRejectedValue(new Error('offline'))
  const waiting: { time: number; step: number }[] = []
  const uploader = createStepUploader({}, waiting)
  uploader.start('http://city/save', undefined, 0, 0, 1000)
  await vi.advanceTimersByTimeAsync(80_000)
  uploader.stop()
  expect(await uploader.settle()).toBe(false)
  // While many wait, only the latest sample and one every five seconds are kept.
  expect(waiting.map(({ time }) => time).slice(58)).toEqual([59, 60, 65, 70, 75, 80])

  vi.mocked(request).mockReset().mockResolvedValue({ statusCode: 200, header: {}, data: null })
  const times = waiting.map(({ time }) => String(time))
  const later = createStepUploader({}, waiting)
  later.start('http://city/save')
  expect(await later.settle()).toBe(true)
  later.stop()
  expect(sent().map(({ time }) => time)).toEqual(times)
})
