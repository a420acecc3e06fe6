import { beforeEach, expect, test } from 'vitest'
import { clearStorage, readStorage, writeStorage } from '@/platform/storage'
import { changeUser, session, signedIn, setSession } from './session'

interface Stored {
  vuex_token?: string
  vuex_user?: object
}
const stored = () => readStorage<Stored>('lifeData')

beforeEach(() => {
  clearStorage()
  setSession('vuex_token', 'a')
  setSession('vuex_user', { id: 1, token: 'a', mobile: '13800138000' })
})

test('memory and storage agree, whoever wrote last', () => {
  expect(stored()).toEqual({ vuex_token: 'a', vuex_user: { id: 1, token: 'a', mobile: '13800138000' } })

  writeStorage('lifeData', { ...stored(), vuex_user: { id: 1, token: 'a', mobile: '13900139000' } })
  changeUser({ avatar: '/uploads/me.jpg' })
  expect(session.vuex_user).toEqual({ id: 1, token: 'a', mobile: '13900139000', avatar: '/uploads/me.jpg' })
  expect(stored()?.vuex_user).toEqual(session.vuex_user)

  clearStorage()
  expect(signedIn()).toBe(false)
  expect(session.vuex_user).toEqual({})
})

test("the user's numbers are numbers, also where a server or an earlier version wrote texts, and null is nothing", () => {
  const told = { id: '12', user_id: '7', mobile: '13800138000', nickname: null }
  setSession('vuex_user', told as object)
  expect(stored()?.vuex_user).toEqual({ id: 12, user_id: 7, mobile: '13800138000' })
  writeStorage('lifeData', { vuex_user: { ...told, id: '3' } })
  expect(session.vuex_user).toEqual({ id: 3, user_id: 7, mobile: '13800138000' })
})

test('a sign-out in another browser tab is heard, and no late write undoes it', () => {
  localStorage.removeItem('lifeData')
  setSession('vuex__token__', 'late')
  expect(stored()).toEqual({ vuex__token__: 'late' })
  expect(signedIn()).toBe(false)

  setSession('vuex_token', 'a')
  localStorage.removeItem('lifeData')
  dispatchEvent(new StorageEvent('storage', { key: 'lifeData' }))
  expect(signedIn()).toBe(false)
})

test("a token never stands beside another user's record", () => {
  setSession('vuex_token', '')
  expect(session.vuex_user.id).toBe(1)
  setSession('vuex_token', 'b')
  expect(stored()).toMatchObject({ vuex_token: 'b', vuex_user: {} })
  expect(session.vuex_user).toEqual({})

  setSession('vuex_user', { id: 3, token: 'c' })
  setSession('vuex_token', 'c')
  expect(session.vuex_user.id).toBe(3)
})

test.each([
  ['no record', 'scrambled'],
  ['a list', [1, 2]],
  ['fields of another kind', { vuex_token: 7, vuex_user: 'me', vuex_config: null }],
])('%s in storage counts as signed out', (_, value) => {
  writeStorage('lifeData', value)
  expect(session).toMatchObject({ vuex_token: '', vuex_user: {}, vuex_config: {} })
  setSession('vuex_token', 'b')
  expect(stored()?.vuex_token).toBe('b')
})
