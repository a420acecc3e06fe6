import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { open, pageStack, relaunch, switchTab, topPage, usePageSource, useRoutes } from '@/platform/pages'
import { clearStorage } from '@/platform/storage'
import { endSession, leaveSignIn, closePagesOnUserChange } from './auth-guard'
import { whenSignedIn } from './when-signed-in'
import { routes } from '../routes'
import { startSession } from './session'

const pages = () => pageStack.value.map(page => page.route.path)
beforeEach(() => {
  vi.useFakeTimers()
  clearStorage()
  useRoutes(routes)
  usePageSource({ load: async () => ({}) })
  relaunch('/pages/index/index')
})
afterEach(() => void vi.useRealTimers())

it('opens one sign-in page if a guest taps twice, and none if they have already opened another page', () => {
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

it('returns to the page that was open before a sign-in, but closes it if a different user signs in', () => {
  open('/pages/social/detail', { id: 3 })
  const post = topPage()
  open('/pages/new-login/phoneLogin')
  signIn(7)
  expect(pages()).toEqual(['pages/index/index', 'pages/social/detail'])
  expect(topPage()).toBe(post)

  endSession('of 7')
  vi.advanceTimersByTime(1000)
  signIn(7)
  expect(topPage()).toBe(post)

  endSession('of 7')
  vi.advanceTimersByTime(1000)
  signIn(8)
  expect(pages()).toEqual(['pages/index/index'])
})

it("after a sign-in, reloads the open page of the tab bar, but doesn't close another user's unsaved workout", () => {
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
])('opens the sign-in when the session expires, unless the user is working out (%s stays open: %s)', (path, stays) => {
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

it('closes the open pages if the user signs out, or another user signs in, in another browser tab', async () => {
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
