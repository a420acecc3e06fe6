import { ref, watch } from 'vue'
import { addressedPage, findRoute, open, relaunch, returnAfterReload, switchTab, topPage } from '@/platform/pages'
import { isAsking } from '@/platform/http'
import { readStorage, removeStorage } from '@/platform/storage'
import {
  BINDING_PAGE,
  HOME_PAGE,
  isUnbound,
  isWorkingOut,
  keepPagesApart,
  leadToSignIn,
  SIGN_IN_PAGE,
} from './entrance'
import { lendSampleRunner } from './sample-runner'
import { session, signedIn } from './session'
import { renewUser, resumeSignIn } from './sign-in'

/** What pages keep for each other as long as the app runs. */
export const globalData = {
  /** What a hosted web page hands back, by the route of the page that it is for. */
  navigateBackData: {} as Record<string, Record<string, unknown> | undefined>,
  /** The choices of sign-ups that were left unfinished, by event and user. */
  applyInfoMap: {} as Record<string, object | undefined>,
}

const DOORS = ['/pages/index/start', SIGN_IN_PAGE, BINDING_PAGE]

/** Somebody has the app before them. */
export const inFront = ref(!document.hidden)

/** Decides where a freshly started app goes. */
export function launch() {
  // The agreement is asked for anew.
  removeStorage('agreementshow')
  lendSampleRunner()
  // Somebody may have turned off that the app asks where they are.
  if (readStorage('fenwshop:config')) void import('./shop/switches')
  // What was reported without a network.
  if (readStorage('fieldReports')) void import('./field-reports')
  keepPagesApart()
  if (!returnAfterReload()) openFirstPages()
  void resumeSignIn()
  followFront()
}

function openFirstPages() {
  const isMember = signedIn() && (!!session.vuex_user.mobile || isUnbound())
  const asked = addressedPage()
  const route = findRoute(asked?.target ?? '')
  relaunch(isMember ? HOME_PAGE : SIGN_IN_PAGE)

  // Whoever left before a phone was bound goes on there, wherever else they go: some have no other way in.
  if (signedIn() && !isMember) open(BINDING_PAGE)
  if (!asked || !route || DOORS.includes(`/${route.path}`)) return
  if (!route.tab) open(asked.target, asked.query)
  else if (isMember) switchTab(asked.target)
}

/** The page on top hears when the app leaves the front and when it comes back. */
function followFront() {
  let wasSignedIn = false
  document.addEventListener('visibilitychange', () => {
    inFront.value = !document.hidden
    if (document.hidden) {
      wasSignedIn = signedIn()
      topPage()?.window.hide()
    } else {
      topPage()?.window.show()
      if (signedIn()) void renewUser()
      // The pages wait below, with what was typed there.
      else if (wasSignedIn && !isWorkingOut()) leadToSignIn('登录已过期，请重新登录')
    }
  })
}

const PATIENCE = 20_000

/** Settles once the first page has what it asked for: on a weak network that would wait behind all that comes later. */
export async function firstPageFilled() {
  const isWaiting = () => isAsking() || !!document.querySelector('.page:not([inert]) [aria-busy="true"]')
  const start = performance.now()
  do await new Promise(go => setTimeout(go, 300))
  while (isWaiting() && performance.now() - start < PATIENCE)
}

/** Settles when the first page is there to be drawn, or could not be loaded. */
export async function firstPageFound() {
  const isThere = () => !!(topPage()?.component ?? topPage()?.failed)
  if (!isThere()) await new Promise(resolve => watch(isThere, resolve, { once: true }))
}
