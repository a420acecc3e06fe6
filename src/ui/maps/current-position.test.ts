import { expect, test, vi } from 'vitest'
import { LocationFailure, setPositionSource, type Position } from '@/platform/location'
import { useCurrentPosition } from './current-position'

// The map provider never names the address: lists that only show distances don't wait for it.
vi.mock(import('@/platform/http'), async original => ({ ...(await original()), request: () => new Promise(() => {}) }))

const position: Position = { coords: { latitude: 31.2, longitude: 122.9, accuracy: 5 }, timestamp: 0 }

/** Fakes a phone that reports its position, or refuses to, after some seconds. */
const phone = (answer: Position | LocationFailure, seconds: number) =>
  setPositionSource({
    watch(_, found, failed) {
      const tell = () => (answer instanceof LocationFailure ? failed(answer) : found(answer))
      const timer = setTimeout(tell, seconds * 1000)
      return () => clearTimeout(timer)
    },
    permission: async () => 'granted',
  })

test.each([
  ['the position if the phone finds it in time', position, 1, { lng: 122.9, lat: 31.2 }, 0],
  ['no position if the user refuses it', new LocationFailure(1), 1, { lng: '', lat: '' }, 0],
  ['no position if the phone takes too long, but reports it later', position, 9, { lng: '', lat: '' }, 1],
])('when asked for the current position, returns %s', async (_, answer, seconds, place, late) => {
  vi.useFakeTimers()
  phone(answer, seconds)
  const here = useCurrentPosition()
  const asked = here.place()
  await vi.advanceTimersByTimeAsync(5000)
  expect(await asked).toEqual(place)
  await vi.advanceTimersByTimeAsync(9000)
  expect(here.late).toBe(late)
  expect(here.lng !== '').toBe(answer === position)
  vi.useRealTimers()
})
