import { watch } from 'vue'
import { closeOverlays, toast } from '@/platform/dialogs'
import { open, pageStack, relaunch, reopenTabBelow, topPage, type Page } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { expireSession, session, signedIn } from './session'
import { AGREEMENT_KEY } from '../storage-keys'

export const HOME_PAGE = '/pages/index/index'
export const SIGN_IN_PAGE = '/pages/new-login/phoneLogin'
export const BINDING_PAGE = '/pages/new-login/phoneBindApple'

/** Whether leaving a page would lose its data. The app never closes such a page without asking the user. */
const isUnsaved = (page?: Page) => page?.route.occupied === 'unsaved'
export const hasUnsaved = () => pageStack.value.some(isUnsaved)

/** Whether the user is at a workout or in front of the camera, and must not be led to another page. */
export const isWorkingOut = () =>
  pageStack.value.some(({ route: { occupied } }) => occupied !== undefined && occupied !== 'duty')
/** Whether the user is at a race or a workout, and must not be asked for anything that can wait. */
export const isOccupied = () => pageStack.value.some(({ route }) => route.occupied !== undefined)

/** Whether a page belongs to the app's sign-in or to the shop's sign-in. */
export const isSignInPath = (path: string) => /^pages\/(new-login|login|user\/auth)\//.test(path)
const isSignInPage = (page?: Page) => !!page && isSignInPath(page.route.path)
/** Whether a page is one of the steps after a sign-in, such as binding a phone number. These pages need a session. */
const needsSession = (page?: Page) =>
  !!page && /phoneBind|bindCheck|sexAndAge|heightAndWeight|sportsPrefer/.test(page.route.path)

/** Set for users who chose not to bind a phone number, so that they aren't asked at every start. */
const UNBOUND_KEY = 'staysUnbound'
export const hasDeclinedBinding = () => !!readStorage(UNBOUND_KEY)

/** Leaves the sign-in without a phone number. This is stored last, as leaving deletes the last user's data. */
export function declineBinding() {
  leaveSignIn()
  writeStorage(UNBOUND_KEY, true)
}

/**
 * Whether the user may still turn out to be the owner of the data on this phone: they are at the sign-in, and haven't
 * bound a phone number yet.
 */
export const mayOwnStoredData = () => !session.vuex_user.mobile && isSignInPage(topPage())

/**
 * Field in which each page stores the id of its user. It survives a reload. Pages that a guest had open stay open for
 * any user.
 */
const OWNER_FIELD = 'owner'
const isForeign = ({ kept }: Page) => !!kept[OWNER_FIELD] && kept[OWNER_FIELD] !== session.vuex_user.id

/** Marks the open pages as those of the present user. */
function assignPagesToUser() {
  const { id } = session.vuex_user
  if (id) for (const { kept } of pageStack.value) kept[OWNER_FIELD] = id
}

/** Assigns the open pages of a merged account to the account that it was merged into. */
export function movePagesToAccount(from: number, to: number) {
  for (const { kept } of pageStack.value) if (kept[OWNER_FIELD] === from) kept[OWNER_FIELD] = to
}

/**
 * Closes the pages of another user, so that nobody sees what others have opened and typed there. Another tab of the
 * browser may have switched users, or the phone may have restored an old tab.
 */
function closeForeignPages() {
  const { id } = session.vuex_user
  if (id && mayOwnStoredData()) return
  if (pageStack.value.some(isForeign) && (id || !isWorkingOut())) {
    const isSignInForGuests = (page: Page) => isSignInPage(page) && !needsSession(page)
    const isLeft = !isSignInForGuests(topPage()!)
    if (isLeft) closeOverlays()
    if (id)
      reopenTabBelow(
        HOME_PAGE,
        pageStack.value.filter(page => isSignInForGuests(page) || isUnsaved(page)),
      )
    else relaunch(SIGN_IN_PAGE)
    if (isLeft) toast(id ? '已切换到另一个账号' : '账号已退出，请重新登录')
  }
  assignPagesToUser()
}
export const closePagesOnUserChange = () => watch([pageStack, () => session.vuex_user.id], closeForeignPages)

let isLeadingToSignIn = false

/**
 * Opens the sign-in page for a guest, only once even after several taps. It doesn't open if the guest has turned to
 * another page meanwhile.
 */
export function leadToSignIn(words = '请先登录') {
  const page = topPage()
  if (isLeadingToSignIn || (isSignInPage(page) && !needsSession(page))) return
  isLeadingToSignIn = true
  toast(words, { duration: 1000 })
  writeStorage(AGREEMENT_KEY, 'true')
  setTimeout(() => {
    isLeadingToSignIn = false
    if (!signedIn() && topPage() === page) open(SIGN_IN_PAGE)
  }, 1000)
}

/** Ends a session that the servers no longer accept. A late reply to an older session doesn't end the present one. */
export function endSession(token: string) {
  if (!token || token !== session.vuex_token) return
  expireSession()
  if (!isWorkingOut()) leadToSignIn('登录已过期，请重新登录')
}

/**
 * Closes the sign-in pages, and returns to the page where the user was before, with what they had typed there. Tabs are
 * opened anew, as they still show what a guest sees. Pages of another user are closed, except for an unsaved workout.
 */
export function leaveSignIn() {
  const door = topPage()
  // If the user has turned to another page meanwhile, that page stays open.
  if (!door || !isSignInPage(door)) return
  const before = pageStack.value.filter(page => !isSignInPage(page))
  const kept = before.filter(page => !page.route.tab && (!isForeign(page) || isUnsaved(page)))
  const tab = before.find(({ route }) => route.tab)
  door.reopenTabBelow(tab && !kept.length ? `/${tab.route.path}` : HOME_PAGE, kept)
}
