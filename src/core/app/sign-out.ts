import { ask, busy, closeOverlays, toast } from '@/platform/dialogs'
import { open, pageStack, relaunch } from '@/platform/pages'
import { clearUserData } from './user-data'
import { HOME_PAGE, SIGN_IN_PAGE } from '../session/auth-guard'
import { clearSession } from '../session/session'
import { cart } from '../shop/cart'
import { sendUnsent } from './unsent'

const UNSENT_QUESTION = {
  content: '有运动记录还没有上传。退出后记录会留在这部手机里，下次登录这个账号时再上传。',
  confirmText: '仍要退出',
  cancelText: '先不退出',
}

/** Sends records that waited for a network. Returns whether any are left. */
export async function sendUnsentBeforeClearing() {
  const done = busy('正在上传运动记录')
  return sendUnsent().finally(done)
}

/** Asks users whether they want to sign out, and says what they would lose. Returns their answer. */
export async function confirmSignOut() {
  const loss = cart.cartnum ? '，购物车里的商品也会清空' : ''
  if (!(await ask({ title: '退出登录', content: `本操作将会退出您的账号${loss}`, confirmText: '退出' }))) return false
  return !(await sendUnsentBeforeClearing()) || !!(await ask(UNSENT_QUESTION))
}

/**
 * Signs the user out, and only then shows the sign-in page with the message. So nobody stays signed in if the app is
 * closed at once.
 */
export function signOut(words: string) {
  clearUserData()
  showSignIn(words)
}

/** Signs the user out, and returns to the previous page. That page is opened anew, as it showed the user's own data. */
export function signOutAndGoBack(words: string) {
  const below = pageStack.value.at(-2)
  signOut(words)
  if (!below) return
  relaunch(HOME_PAGE)
  if (!below.route.tab) open(`/${below.route.path}`, below.query)
}

/** Ends the session, so that the same user signs in again at once. Their data on this phone stays. */
export function forceNewSignIn(words: string) {
  clearSession()
  showSignIn(words)
}

function showSignIn(words: string) {
  // Dialogs that were opened during the request would cover the sign-in page.
  closeOverlays()
  relaunch(SIGN_IN_PAGE)
  toast(words)
}
