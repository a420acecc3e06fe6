import { addon } from '@/core/api/addon'
import { leaveSignIn, isSignInPath, SIGN_IN_PAGE } from '@/core/session/auth-guard'
import { isReplyLost, Refusal } from '@/core/api/failures'
import { signInFromReply } from '@/core/account/sign-in'
import { pageStack, topPage, type Page } from '@/platform/pages'

export const isPasswordLongEnough = (password: string) => password.length >= 6
export const PASSWORD_TOO_SHORT_TEXT = '请输入不低于6位密码'

/** `account` is a phone number or an e-mail address. */
export async function signInByPassword(page: Page, account: string, password: string) {
  if (await signInFromReply(page, addon.goLogin.reply<{ token: string } | null>({ account, password }))) leaveSignIn()
}

/**
 * Returns a function that sends a new password. If a reply got lost, the password may already be valid. The next try is
 * then refused, as the code was already used, and the user is told to sign in with the new password.
 */
export function withLostReplyHint<Reply>(send: () => Promise<Reply>) {
  let isUnsure = false
  return async () => {
    try {
      return await send()
    } catch (error) {
      if (isUnsure && error instanceof Refusal) throw new Refusal('上次填写的密码可能已经生效，请用它登录试试')
      isUnsure ||= isReplyLost(error)
      throw error
    }
  }
}

/**
 * After a new password was set, replaces all pages of the sign-in by its first one. The page from which the user came
 * stays below it.
 */
export function restartSignIn({ isOnTop, back }: Page) {
  if (!isOnTop()) return
  const pages = pageStack.value
  const stepsOfSignIn = pages.length - 1 - pages.findLastIndex(({ route }) => !isSignInPath(route.path))
  if (stepsOfSignIn > 1) back(stepsOfSignIn - 1)
  topPage()?.replace(SIGN_IN_PAGE)
}
