import { watch } from 'vue'
import { closeLaid, toast } from '@/platform/dialogs'
import { open, pageStack, relaunch, restartBelow, topPage, type Page, type Route } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { expireSession, session, signedIn } from './session'

export const HOME_PAGE = '/pages/index/index'
export const SIGN_IN_PAGE = '/pages/new-login/phoneLogin'
export const BINDING_PAGE = '/pages/new-login/phoneBindApple'

/** What it shows would be lost with it: nobody is led away from it unasked. */
const isUnsaved = (page?: Page) => page?.route.occupied === 'unsaved'
export const hasUnsaved = () => pageStack.value.some(isUnsaved)

/** Such a page records or saves something as soon as it opens. */
export const actsByItself = ({ occupied }: Route) => occupied === 'unsaved' || occupied === 'stored'
/** Nobody is called away from a workout, nor from the camera. */
export const isWorkingOut = () =>
  pageStack.value.some(({ route: { occupied } }) => occupied !== undefined && occupied !== 'duty')
/** On a race day or at a workout nobody is asked for anything that can wait. */
export const isOccupied = () => pageStack.value.some(({ route }) => route.occupied !== undefined)

/** The pages that let somebody in, the shop's own among them. */
export const isWayIn = (path: string) => /^pages\/(new-login|login|user\/auth)\//.test(path)
const isSignIn = (page?: Page) => !!page && isWayIn(page.route.path)
/** These follow a sign-in, and can do nothing without it. */
const needsSession = (page?: Page) =>
  !!page && /phoneBind|bindCheck|sexAndAge|heightAndWeight|sportsPrefer/.test(page.route.path)

/** Some have no number that could be bound, and needn't say so at every start. */
const UNBOUND = 'staysUnbound'
export const isUnbound = () => !!readStorage(UNBOUND)
export const stayUnbound = () => writeStorage(UNBOUND, true)

/** Whoever came in without a number is about to bind one, and may turn out to be who used the app before. */
export const mayBeKnown = () => !session.vuex_user.mobile && isSignIn(topPage())

/** Each page knows, also after a reload, who used the app when it was opened. A guest's is anybody's. */
const OWNER = 'owner'
const isForeign = ({ kept }: Page) => !!kept[OWNER] && kept[OWNER] !== session.vuex_user.id

/** From now on the open pages are those of whoever uses the app. */
export function claimPages() {
  const { id } = session.vuex_user
  if (id) for (const { kept } of pageStack.value) kept[OWNER] = id
}

/**
 * Another tab of the browser may let somebody else in, and the phone may bring back a tab of long ago: nobody finds
 * what others had opened and typed there.
 */
function clearOthers() {
  const { id } = session.vuex_user
  if (id && mayBeKnown()) return
  if (pageStack.value.some(isForeign) && (id || !isWorkingOut())) {
    const isWayOn = (page: Page) => isSignIn(page) && !needsSession(page)
    const isLeft = !isWayOn(topPage()!)
    if (isLeft) closeLaid()
    if (id)
      restartBelow(
        HOME_PAGE,
        pageStack.value.filter(page => isWayOn(page) || isUnsaved(page)),
      )
    else relaunch(SIGN_IN_PAGE)
    if (isLeft) toast(id ? '已切换到另一个账号' : '账号已退出，请重新登录')
  }
  claimPages()
}
export const keepPagesApart = () => watch([pageStack, () => session.vuex_user.id], clearOthers)

let leading = false

/** Leads a guest to the sign-in, once for however many taps. Whoever moves on meanwhile is not called back. */
export function leadToSignIn(words = '请先登录') {
  const page = topPage()
  if (leading || (isSignIn(page) && !needsSession(page))) return
  leading = true
  toast(words, { duration: 1000 })
  writeStorage('agreementshow', 'true')
  setTimeout(() => {
    leading = false
    if (!signedIn() && topPage() === page) open(SIGN_IN_PAGE)
  }, 1000)
}

/** The servers no longer know this session. A late answer to an older one leaves the present one alone. */
export function endSession(token: string) {
  if (!token || token !== session.vuex_token) return
  claimPages()
  expireSession()
  if (!isWorkingOut()) leadToSignIn('登录已过期，请重新登录')
}

/**
 * Leads on from a sign-in: back to where the user was, above the home tab, with what they had entered there.
 * No tab shows what it showed a guest, and nobody finds the pages of somebody else, save a workout that waits.
 */
export function goOn() {
  const door = topPage()
  // Whoever has turned to something else meanwhile stays there.
  if (!door || !isSignIn(door)) return
  const before = pageStack.value.filter(page => !isSignIn(page))
  const kept = before.filter(page => !page.route.tab && (!isForeign(page) || isUnsaved(page)))
  const tab = before.find(({ route }) => route.tab)
  door.restartBelow(tab && !kept.length ? `/${tab.route.path}` : HOME_PAGE, kept)
}
