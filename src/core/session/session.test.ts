import { beforeEach, expect, test } from 'vitest'
import { clearStorage, readStorage, writeStorage } from '@/platform/storage'
import { updateUser, startSession, expireSession, session, signedIn, setSession } from './session'

const stored = () => readStorage<object>('lifeData')
const mine = { vuex_token: 'a', vuex_user: { id: 1, mobile: '13800138000' } }

beforeEach(() => {
  clearStorage()
  startSession(mine.vuex_user, 'a')
})

test("the signed-in user's data is always the same in memory and in the storage", () => {
  expect(stored()).toMatchObject(mine)

  writeStorage('lifeData', { ...stored(), vuex_user: { id: 1, mobile: '13900139000' } })
  updateUser({ avatar: '/uploads/me.jpg' })
  expect(session.vuex_user).toEqual({ id: 1, mobile: '13900139000', avatar: '/uploads/me.jpg' })
  expect(stored()).toMatchObject({ vuex_user: session.vuex_user })

  clearStorage()
  expect(signedIn()).toBe(false)
  expect(session.vuex_user).toEqual({})
})

test("converts a user's ids to numbers if a server or an earlier version wrote them as text", () => {
  const told = { id: '12', user_id: '7', mobile: '13800138000', nickname: null }
  updateUser(told as object)
  expect(session.vuex_user).toEqual({ id: 12, user_id: 7, mobile: '13800138000' })
  writeStorage('lifeData', { vuex_user: { ...told, id: '3' } })
  expect(session.vuex_user).toEqual({ id: 3, user_id: 7, mobile: '13800138000' })
})

test('signs the user out if they sign out in another browser tab', () => {
  localStorage.removeItem('lifeData')
  setSession('vuex__token__', 'late')
  expect(stored()).toEqual({ vuex__token__: 'late' })
  expect(signedIn()).toBe(false)

  startSession({ id: 1 }, 'a')
  localStorage.removeItem('lifeData')
  dispatchEvent(new StorageEvent('storage', { key: 'lifeData' }))
  expect(signedIn()).toBe(false)
})

test('remembers the user after the session has expired', () => {
  expireSession()
  expect(session).toMatchObject({ vuex_token: '', vuex_user: mine.vuex_user })
  for (const vuex_user of [{}, undefined, { id: null }]) {
    writeStorage('lifeData', { vuex_token: 'b', vuex_user })
    expect(session).toMatchObject({ vuex_token: '', vuex_entering: 'b' })
  }
})

test.each([
  ['a text', 'scrambled'],
  ['a list', [1, 2]],
  ['a record with fields of a wrong type', { vuex_token: 7, vuex_user: 'me', vuex_config: null }],
])('treats the user as signed out if the stored session is %s', (_, value) => {
  writeStorage('lifeData', value)
  expect(session).toMatchObject({ vuex_token: '', vuex_user: {}, vuex_config: {} })
  startSession({ id: 1 }, 'b')
  expect(stored()).toMatchObject({ vuex_token: 'b' })
})
