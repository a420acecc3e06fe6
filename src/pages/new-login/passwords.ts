import { addon } from '@/core/api/addon'
import { admit, finishSignIn } from '@/core/sign-in'
import type { Page } from '@/platform/pages'

export const isLongEnough = (password: string) => password.length >= 6
export const TOO_SHORT = '请输入不低于6位密码'

/** The account is a phone number or an e-mail address. */
export async function signInByPassword(page: Page, account: string, password: string) {
  if (await admit(page, addon.goLogin.reply<{ token: string } | null>({ account, password }))) await finishSignIn()
}
