import { expect, test, vi } from 'vitest'
import { connectSocket } from '@/platform/socket'
import { useRaceReporting } from './reports'

vi.mock('@/platform/socket')
vi.mock('./shown', () => ({ whileShown: (begin: () => unknown) => void begin() }))

test("resumes sending a runner's figures to the servers once a lost connection is back", () => {
  vi.useFakeTimers()
  const said: string[] = []
  vi.mocked(connectSocket).mockImplementation(() => ({
    hurry() {},
    send: text => void said.push((JSON.parse(text) as { classAndAction: string }).classAndAction.split('::')[1]!),
    close() {
      said.push('close')
      heard().lost!()
    },
  }))
  const heard = () => vi.mocked(connectSocket).mock.lastCall![1]
  const heardAfter = (seconds: number) => {
    vi.advanceTimersByTime(seconds * 1000)
    return said.splice(0)
  }
  let hasEnded = false
  const timed = vi.fn()
  const finished = vi.fn()
  const figures = { distance: '9.99', speed: '', consume: 0, altitude: 0, rise: 0, falling: 0 }
  useRaceReporting({
    every: 10,
    runner: () => ({ player_id: 2, user_id: 7 }),
    figures: () => (hasEnded ? undefined : figures),
    connected() {},
    timed,
    finished,
  })

  heard().open()
  heard().message('no JSON')
  expect(heardAfter(20)).toEqual(['connect', 'match', 'match'])
  heard().lost!()
  expect(heardAfter(60)).toEqual([])

  heard().open()
  heard().message('{"client_id":"a","data":{"time":{"hour":1}}}')
  expect(timed.mock.calls).toEqual([[{ hour: 1 }]])
  expect(heardAfter(10)).toEqual(['connect', 'match'])
  expect(finished).not.toHaveBeenCalled()
  heard().message('{"data":{"finished":true}}')
  expect(finished).toHaveBeenCalledOnce()
  hasEnded = true
  expect(heardAfter(60)).toEqual(['close'])
})
