import { expect, test, vi } from 'vitest'
import { request } from '@/platform/http'
import { clearWatch, watchLocation, type Position } from '@/platform/location'
import { samplePositionAt, type SamplePath } from './sample-path'
import { isSampleRunner, simulateRunner } from './sample-runner'

vi.mock('@/platform/http', () => ({ request: vi.fn() }))

/** A path of 4 km to the east. */
const path: SamplePath = Array.from({ length: 41 }, (_, at) => [122.9 + at * 0.00105, 31.2, 5])
const START = 1_800_000_000_000

const metres = ({ coords: from }: Position, { coords: to }: Position) =>
  Math.hypot((to.longitude - from.longitude) * 95_000, (to.latitude - from.latitude) * 111_000)

test('simulates a runner at a steady pace who sometimes has no GPS signal', () => {
  const hour = Array.from({ length: 3600 }, (_, at) => samplePositionAt(path, START + at * 1000))
  expect(hour.filter(Boolean).length).toBeGreaterThan(3300)
  expect(hour.filter(Boolean).length).toBeLessThan(3600)

  const pairs = (apart: number) => hour.slice(apart).flatMap((to, at) => (hour[at] && to ? metres(hour[at], to) : []))
  // Except at the turn at the end of the path, the runner moves about 180 m in a minute.
  expect(Math.max(...pairs(60))).toBeLessThan(230)
  expect(Math.max(...pairs(1))).toBeLessThan(25)
  expect(pairs(1).reduce((sum, step) => sum + step) / pairs(1).length).toBeGreaterThan(2.5)
})

test('stops simulating a runner when the phone reports real movement', async () => {
  vi.useFakeTimers({ now: START })
  vi.mocked(request).mockResolvedValue({ statusCode: 200, header: {}, data: path })
  let found: PositionCallback = () => {}
  let failed: PositionErrorCallback = () => {}
  const geolocation = {
    watchPosition(success: PositionCallback, failure: PositionErrorCallback) {
      ;[found, failed] = [success, failure]
      return 1
    },
    clearWatch: vi.fn(),
  }
  vi.stubGlobal('navigator', { geolocation, permissions: { query: async () => ({ state: 'granted' }) } })
  const heard = vi.fn<(position: Position) => void>()
  const place = () => heard.mock.lastCall?.[0].coords.longitude ?? 0

  simulateRunner()
  const watch = watchLocation({}, heard)
  await vi.advanceTimersByTimeAsync(5000)
  expect(isSampleRunner.value).toBe(true)
  expect(place()).toBeGreaterThan(122)

  const find = (longitude: number, speed: number | null) =>
    found({ coords: { longitude, latitude: 50, accuracy: 5, speed }, timestamp: 0 } as GeolocationPosition)
  // A laptop is carried from one desk to another.
  find(10, null)
  find(10.1, null)
  await vi.advanceTimersByTimeAsync(5000)
  expect(isSampleRunner.value).toBe(true)
  const stood = place()
  find(10.1, 3)
  await vi.waitFor(() => expect(isSampleRunner.value).toBe(false))
  expect(place()).toBe(stood)
  find(10.101, 3)
  // 72 m in reality are 72 m in the sample city.
  await vi.waitFor(() => expect(place() - stood).toBeCloseTo(0.00075, 5))

  // A lost signal doesn't bring the sample runner back.
  const count = heard.mock.calls.length
  failed({ code: 2 } as GeolocationPositionError)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(heard).toHaveBeenCalledTimes(count)
  clearWatch(watch)

  // A restart of the app doesn't bring the sample runner back.
  simulateRunner()
  const again = watchLocation({}, heard)
  await vi.advanceTimersByTimeAsync(60_000)
  expect(heard).toHaveBeenCalledTimes(count)
  clearWatch(again)
})
