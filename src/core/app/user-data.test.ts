import { beforeEach, expect, it, vi } from 'vitest'
import { clearStorage, readStorage, storageInfo, writeStorage } from '@/platform/storage'
import {
  clearCache,
  clearDataOnUserChange,
  clearUnsentData,
  clearUserData,
  expectAccountMerge,
  moveDataToAccount,
} from './user-data'
import { startSession, expireSession } from '../session/session'

vi.mock('./unsent', () => ({ unsentKeys: () => ['runs', 'reports'] }))

const signIn = (id: number, mobile = '') => startSession({ id, mobile }, `of ${id}`)
const keys = () => storageInfo().keys.sort()

/** User 7 has data on the phone. A report of user 8 also waits there to be sent. */
beforeEach(() => {
  clearStorage()
  signIn(7)
  clearDataOnUserChange()
  writeStorage('fenwshop:cart:7', [])
  writeStorage('fenwshop:search', ['跑鞋'])
  writeStorage('runs', [{ person: 7 }])
  writeStorage('reports', [{ owner: 7 }, { owner: 8 }])
  writeStorage('unanswered:7:/withdraw', { owner: 7 })
})
const WAITING = ['reports', 'runs', 'unanswered:7:/withdraw']

it("leaves a user's data on the phone when the session expires, until another user signs in", () => {
  expireSession()
  signIn(7)
  expect(readStorage('fenwshop:search')).toEqual(['跑鞋'])
  expireSession()
  signIn(8)
  expect(keys()).toEqual(['lifeData', 'owner', ...WAITING])
  // Clearing the cache keeps data that still has to be sent.
  writeStorage('fenwshop:search', ['泳镜'])
  writeStorage('unsent:8-3', [{ text: '还没有发出' }])
  writeStorage('distanceNum 6/2', '36.40')
  clearCache()
  expect(keys()).toEqual(['distanceNum 6/2', 'lifeData', 'owner', ...WAITING, 'unsent:8-3'])
  signIn(7)
  writeStorage('fenwshop:search', ['泳镜'])
  signIn(8)
  expect(readStorage('fenwshop:search')).toBeUndefined()
})

it("deletes a user's own unsent data when they delete their account, but not when they sign out", () => {
  clearUserData()
  expect(keys()).toEqual(WAITING)
  signIn(7)
  clearUnsentData()
  clearUserData()
  expect(keys()).toEqual(['reports'])
  expect(readStorage('reports')).toEqual([{ owner: 8 }])
})

it('moves all stored data to the remaining account when two accounts are merged', () => {
  moveDataToAccount(7, 9)
  signIn(9)
  expect(readStorage('reports')).toEqual([{ owner: 9 }, { owner: 8 }])
  expect(readStorage('runs')).toEqual([{ person: 9 }])
  expect(keys()).toContain('fenwshop:cart:9')
  expect(keys()).not.toContain('fenwshop:cart:7')
})

it('moves stored data to the merged account when the user signs in with its mobile number', () => {
  expectAccountMerge('13800138004')
  expireSession()
  signIn(9, '13800138004')
  expect(readStorage('runs')).toEqual([{ person: 9 }])
  expectAccountMerge('13800138004')
  signIn(8, '13800138005')
  expect(readStorage('runs')).toEqual([{ person: 9 }])
})
