import { afterEach, expect, test, vi } from 'vitest'
import { events } from '@/platform/events'
import { phonePositions, setPositionSource, type Position } from '@/platform/location'
import { clearStorage } from '@/platform/storage'
import { locationWatch } from './location-watch'

const position: Position = { coords: { latitude: 30, longitude: 120, accuracy: 5 }, timestamp: 0 }
const options = { time: 5000, enableHighAccuracy: 'false' } as const

afterEach(() => setPositionSource(phonePositions))

test('reports each position to all location watches until they are cleared', async () => {
  const move = new Set<() => void>()
  setPositionSource({
    ...phonePositions,
    watch({ highAccuracy }, found) {
      expect(highAccuracy).toBe(false)
      const report = () => found(position)
      move.add(report)
      return () => move.delete(report)
    },
  })
  const heard = vi.fn()
  events.on('run', heard)
  events.on('walk', heard)
  locationWatch.clearLocation()
  locationWatch.runStart({ key: 'run', ...options })
  locationWatch.runStart({ key: 'walk', ...options })

  move.forEach(report => report())
  await vi.waitFor(() => expect(heard).toHaveBeenCalledTimes(2))
  expect(heard).toHaveBeenCalledWith({ msg: { key: expect.any(Number), code: 1, data: position } })

  // Somebody clears the cache, or opens the app once more, while a run goes on.
  clearStorage()
  locationWatch.clearLocation()
  expect(move.size).toBe(0)
})
