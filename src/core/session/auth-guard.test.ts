import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { open, pageStack, relaunch, switchTab, topPage, setPageSource, setRoutes } from '@/platform/pages'
import { clearStorage } from '@/platform/storage'
import { closePagesOnUserChange, declineBinding, endSession, hasDeclinedBinding, leaveSignIn } from './auth-guard'
import { whenSignedIn } from './when-signed-in'
import { clearDataOnUserChange, moveDataToAccount } from '../app/user-data'
import { routes } from '../routes'
import { startSession } from './session'

const pages = () => pageStack.value.map(page => page.route.path)
beforeEach(() => {
  vi.useFakeTimers()
  clearStorage()
  setRoutes(routes)
  setPageSource({ load: async () => ({}) })
  relaunch('/pages/index/index')
})
afterEach(() => void vi.useRealTimers())

it('opens only one sign-in page if a guest taps twice', () => {
  const action = vi.fn()
  whenSignedIn(action)
  whenSignedIn(action)
  vi.advanceTimersByTime(1000)
  expect(pages()).toEqual(['pages/index/index', 'pages/new-login/phoneLogin'])

  relaunch('/pages/index/index')
  whenSignedIn(action)
  open('/pages/select/newList')
  vi.advanceTimersByTime(1000)
  expect(topPage()?.route.path).toBe('pages/select/newList')
  expect(action).not.toHaveBeenCalled()

  startSession({ id: 7 }, 'a')
  whenSignedIn(action)
  expect(action).toHaveBeenCalledOnce()
})

function signIn(id: number) {
  open('/pages/new-login/verifiCode')
  startSession({ id }, `of ${id}`)
  leaveSignIn()
}

it('after a sign-in, returns the user to the page that they had open before', async () => {
  const stop = closePagesOnUserChange()
  open('/pages/social/detail', { id: 3 })
  const post = topPage()
  open('/pages/new-login/phoneLogin')
  signIn(7)
  await nextTick()
  expect(pages()).toEqual(['pages/index/index', 'pages/social/detail'])
  expect(topPage()).toBe(post)

  // The user signs in with another of their accounts. Its session ends before they have bound their number to it.
  endSession('of 7')
  open('/pages/new-login/phoneBind')
  startSession({ id: 8 }, 'of 8')
  endSession('of 8')
  signIn(7)
  expect(topPage()).toBe(post)

  endSession('of 7')
  vi.advanceTimersByTime(1000)
  signIn(7)
  expect(topPage()).toBe(post)

  endSession('of 7')
  vi.advanceTimersByTime(1000)
  signIn(8)
  expect(pages()).toEqual(['pages/index/index'])
  stop()
})

it("doesn't close a user's unsaved workout when another user signs in", () => {
  switchTab('/pages/my/my')
  const before = topPage()
  open('/pages/new-login/phoneLogin')
  signIn(7)
  expect(pages()).toEqual(['pages/my/my'])
  expect(topPage()).not.toBe(before)

  open('/pages/sport/runStart')
  endSession('of 7')
  vi.advanceTimersByTime(1000)
  expect(topPage()?.route.path).toBe('pages/sport/runStart')
  open('/pages/new-login/phoneLogin')
  signIn(8)
  expect(pages()).toEqual(['pages/index/index', 'pages/sport/runStart'])
})

it.each([
  ['pages/sport/marathonRun', true],
  ['pages/webview/sportsMeet/testVideo', true],
  // Users who wait for the start of a race still have time to sign in, so the sign-in page covers this page.
  ['pages/sport/marathon', false],
])('when the session expires, opens the sign-in page unless the user is working out: %s', (path, stays) => {
  signIn(7)
  open(`/${path}`)
  endSession('of 7')
  vi.advanceTimersByTime(1000)
  expect(topPage()?.route.path === path).toBe(stays)
})

it('opens the page of a link after the user has signed in', () => {
  relaunch('/pages/new-login/phoneLogin')
  open('/pages/social/detail', { id: 3 })
  open('/pages/new-login/phoneLogin')
  signIn(7)
  expect(pages()).toEqual(['pages/index/index', 'pages/social/detail'])
})

it('closes the open pages when the user signs out in another browser tab', async () => {
  const hear = async (user?: object) => {
    if (user) localStorage.lifeData = JSON.stringify(user)
    else localStorage.removeItem('lifeData')
    dispatchEvent(new StorageEvent('storage', { key: 'lifeData' }))
    await nextTick()
  }
  signIn(7)
  const stop = closePagesOnUserChange()
  open('/pages/social/detail', { id: 3 })
  await nextTick()
  await hear({ vuex_token: 'new', vuex_user: { id: 7, token: 'new' } })
  expect(pages()).toEqual(['pages/index/index', 'pages/social/detail'])
  await hear({ vuex_token: 'of 8', vuex_user: { id: 8, token: 'of 8' } })
  expect(pages()).toEqual(['pages/index/index'])
  await hear()
  expect(pages()).toEqual(['pages/new-login/phoneLogin'])
  stop()
})

it('moves the pages of a merged account to the remaining one, but not those of another user', async () => {
  const stop = closePagesOnUserChange()
  for (const merged of [7, 8]) {
    signIn(7)
    open('/pages/social/detail', { id: 3 })
    await nextTick()
    open('/pages/new-login/phoneBind')
    startSession({ id: merged }, '')
    moveDataToAccount(merged, 9)
    signIn(9)
    expect(pages()).toEqual(['pages/index/index', ...(merged === 7 ? ['pages/social/detail'] : [])])
  }
  stop()
})

it('remembers that a user has declined to bind a phone number, also on the phone of another user', () => {
  signIn(7)
  clearDataOnUserChange()
  endSession('of 7')
  open('/pages/new-login/phoneBindApple')
  startSession({ id: 8 }, 'of 8')
  declineBinding()
  expect(hasDeclinedBinding()).toBe(true)
})
