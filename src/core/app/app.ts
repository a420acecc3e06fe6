import { ref, watch } from 'vue'
import { addressedPage, findRoute, open, relaunch, reopenPagesAfterReload, switchTab, topPage } from '@/platform/pages'
import { hasOpenRequests } from '@/platform/http'
import { readStorage, removeStorage } from '@/platform/storage'
import {
  BINDING_PAGE,
  closePagesOnUserChange,
  HOME_PAGE,
  hasDeclinedBinding,
  isWorkingOut,
  leadToSignIn,
  SIGN_IN_PAGE,
} from '../session/auth-guard'
import { simulateRunner } from '../places/sample-runner'
import { session, signedIn } from '../session/session'
import { reloadUser, continueInterruptedSignIn } from '../account/sign-in'
import { AGREEMENT_KEY, REPORTS_KEY, SWITCHES_KEY } from '../storage-keys'

/** Data that pages share until the app is closed. */
export const globalData = {
  /** By route of a page: the data that a hosted web page has returned to this page. */
  navigateBackData: {} as Record<string, Record<string, unknown> | undefined>,
  /** By event and user: the choices of an unfinished sign-up. */
  applyInfoMap: {} as Record<string, object | undefined>,
}

const ENTRY_PAGES = ['/pages/index/start', SIGN_IN_PAGE, BINDING_PAGE]

export const isAppVisible = ref(!document.hidden)

/** Starts the app: opens the first pages, and resumes what was unfinished when the app was last closed. */
export function launch() {
  // Forgets whether the user has agreed to the terms.
  removeStorage(AGREEMENT_KEY)
  simulateRunner()
  // Applies the user's settings, which may forbid the app to locate the phone.
  if (readStorage(SWITCHES_KEY)) void import('../session/switches')
  // Sends reports that were made offline.
  if (readStorage(REPORTS_KEY)) void import('../raceday/field-reports')
  closePagesOnUserChange()
  if (!reopenPagesAfterReload()) openFirstPages()
  void continueInterruptedSignIn()
  followFront()
}

function openFirstPages() {
  const isMember = signedIn() && (!!session.vuex_user.mobile || hasDeclinedBinding())
  const asked = addressedPage()
  const route = findRoute(asked?.target ?? '')
  relaunch(isMember ? HOME_PAGE : SIGN_IN_PAGE)

  // Users who closed the app before binding a phone number return to the binding page: only there can they skip this.
  if (signedIn() && !isMember) open(BINDING_PAGE)
  if (!asked || !route || ENTRY_PAGES.includes(`/${route.path}`)) return
  if (!route.tab) open(asked.target, asked.query)
  else if (isMember) switchTab(asked.target)
}

/**
 * Tells the top page when the app is hidden, and when it is shown again. When it is shown again, also refreshes the
 * user's record.
 */
function followFront() {
  let wasSignedIn = false
  document.addEventListener('visibilitychange', () => {
    isAppVisible.value = !document.hidden
    if (document.hidden) {
      wasSignedIn = signedIn()
      topPage()?.window.hide()
    } else {
      topPage()?.window.show()
      if (signedIn()) void reloadUser()
      // The open pages stay below the sign-in page, and keep what the user has typed in them.
      else if (wasSignedIn && !isWorkingOut()) leadToSignIn('登录已过期，请重新登录')
    }
  })
}

const FIRST_PAGE_TIMEOUT_MS = 20_000

/** Resolves once the first page has loaded its data. On a weak network, other requests would delay that. */
export async function whenFirstPageHasData() {
  const isWaiting = () => hasOpenRequests() || !!document.querySelector('.page:not([inert]) [aria-busy="true"]')
  const start = performance.now()
  do await new Promise(go => setTimeout(go, 300))
  while (isWaiting() && performance.now() - start < FIRST_PAGE_TIMEOUT_MS)
}

/** Resolves once the first page can be drawn, or once loading it has failed. */
export async function whenFirstPageReady() {
  const isThere = () => !!(topPage()?.component ?? topPage()?.failed)
  if (!isThere()) await new Promise(resolve => watch(isThere, resolve, { once: true }))
}
