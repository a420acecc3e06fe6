import { ask, busy, closeLaid, toast } from '@/platform/dialogs'
import { open, pageStack, relaunch } from '@/platform/pages'
import { forgetPerson } from './belongings'
import { HOME_PAGE, SIGN_IN_PAGE } from './entrance'
import { clearSession } from './session'
import { cart } from './shop/cart'
import { sendUnsent } from './unsent'

const LEFT = {
  content: '有运动记录还没有上传。退出后记录会留在这部手机里，下次登录这个账号时再上传。',
  confirmText: '仍要退出',
  cancelText: '先不退出',
}

/** Sends what waits for a network. Answers whether any is left. */
export async function sendFirst() {
  const done = busy('正在上传运动记录')
  return sendUnsent().finally(done)
}

/** Asks whoever is about to sign out, and names what that costs them. */
export async function maySignOut() {
  const loss = cart.cartnum ? '，购物车里的商品也会清空' : ''
  if (!(await ask({ title: '退出登录', content: `本操作将会退出您的账号${loss}`, confirmText: '退出' }))) return false
  return !(await sendFirst()) || !!(await ask(LEFT))
}

/**
 * Ends the use of the app by somebody. It is true before it is said, and the sign-in page follows wherever they are by
 * then: whoever closes the app at once leaves nobody signed in.
 */
export function signOut(words: string) {
  forgetPerson()
  showSignIn(words)
}

/** The same for somebody who goes back a page: that one begins anew, for what it showed was theirs. */
export function signOutBack(words: string) {
  const below = pageStack.value.at(-2)
  signOut(words)
  if (!below) return
  relaunch(HOME_PAGE)
  if (!below.route.tab) open(`/${below.route.path}`, below.query)
}

/** The same for somebody who is to come in anew at once: all that the phone keeps of them stays. */
export function signInAnew(words: string) {
  clearSession()
  showSignIn(words)
}

function showSignIn(words: string) {
  // What somebody has opened while the reply was on its way would lie over that page.
  closeLaid()
  relaunch(SIGN_IN_PAGE)
  toast(words)
}
