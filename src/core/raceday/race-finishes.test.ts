import { beforeEach, expect, test, vi } from 'vitest'
import { connectSocket } from '@/platform/socket'
import { clearStorage } from '@/platform/storage'
import { hasUnsentFinishes, reportFinish, sendFinishes } from './race-finishes'
import { startSession } from '../session/session'

vi.mock('@/platform/socket')
const said: string[] = []
const heard = () => vi.mocked(connectSocket).mock.lastCall![1]
const finish = { player_id: 2, user_id: 7, distance: '10.00', speed: '', consume: 0, altitude: 0, rise: 0, falling: 0 }

const signIn = (id: number) => startSession({ id }, `token of ${id}`)

beforeEach(() => {
  vi.useFakeTimers()
  clearStorage()
  said.length = 0
  signIn(7)
  vi.mocked(connectSocket)
    .mockReset()
    .mockReturnValue({
      hurry() {},
      send: text => void said.push((JSON.parse(text) as { classAndAction: string }).classAndAction.split('::')[1]!),
      close: () => void said.push('close'),
    })
})

test("stores a runner's finish until the servers have confirmed it", async () => {
  reportFinish(finish)
  heard().open()
  heard().message('{}')
  heard().lost!()
  heard().open()
  heard().message('{}')
  expect([said, hasUnsentFinishes()]).toEqual([['connect', 'match', 'connect', 'match'], true])

  signIn(8)
  expect(hasUnsentFinishes()).toBe(false)
  signIn(7)
  const sent = sendFinishes()
  expect(connectSocket).toHaveBeenCalledOnce()
  heard().message('{}')
  await sent
  expect([said.at(-1), hasUnsentFinishes()]).toEqual(['close', false])
})

test("sends a runner's finish even if the servers confirm the connection late or never", () => {
  reportFinish(finish)
  heard().open()
  vi.advanceTimersByTime(3000)
  heard().message('{}')
  expect([said, hasUnsentFinishes()]).toEqual([['connect', 'match', 'match'], true])
  heard().message('{}')
  expect([said.at(-1), hasUnsentFinishes()]).toEqual(['close', false])
})

test("doesn't send a runner's finish while another user is signed in", async () => {
  reportFinish(finish)
  signIn(8)
  heard().open()
  expect([said, hasUnsentFinishes()]).toEqual([['close'], false])

  await vi.advanceTimersByTimeAsync(0)
  signIn(7)
  await vi.advanceTimersByTimeAsync(0)
  heard().open()
  heard().message('{}')
  heard().message('{}')
  expect([said, hasUnsentFinishes()]).toEqual([['close', 'connect', 'match', 'close'], false])
})
