import type { Reply } from '@/core/api/client'
import { chat } from '@/core/chat/chat'
import { HOME_PAGE, isSignInPath } from '@/core/session/auth-guard'
import { mobileNumberRule, toMobileNumber } from '@/core/values/form-rules'
import type { User } from '@/core/session/session'
import { genderFromShop } from '@/core/shop/user'
import { signInFromReply } from '@/core/account/sign-in'
import { CLIENT_ID_KEY } from '@/core/storage-keys'
import { actsWhenOpened, pageStack, resolveTarget, type Page } from '@/platform/pages'
import { readStorage } from '@/platform/storage'

/** The shop's reply to a sign-in. */
export type SignInReply = { token: string; user?: User } | null

const SHOP_PAGE = '/pages/tabBar/index/index'

/** Reads a typed account name. Mobile numbers are accepted in any notation. */
export function normaliseAccountName(text: string) {
  const account = text.trim()
  const number = toMobileNumber(account)
  return /^[\d\s()+-]+$/.test(account.normalize('NFKC')) && mobileNumberRule.test(number) ? number : account
}

/** Id of this phone's chat connection, through which the servers reach it. */
export const clientId = () => readStorage<string>(CLIENT_ID_KEY) ?? null

/** Address of the page below, to return to after the sign-in. */
export function addressBelow() {
  const below = pageStack.value.at(-2)
  if (!below) return ''
  const pairs = Object.entries(below.query).filter(([, value]) => value)
  return `/${below.route.path}?${pairs.map(pair => pair.map(text => encodeURIComponent(text ?? '')).join('=')).join('&')}`
}

/** Converts the gender in a reply from the shop's code to the app's. */
const withAppGender = ({ data, ...reply }: Reply<SignInReply>): Reply<SignInReply> => ({
  ...reply,
  data: data?.user ? { ...data, user: { ...data.user, gender: genderFromShop(data.user.gender) } } : data,
})

/** Signs the user in with the shop's reply. The app restarts at `url` or, if that can't be returned to, in the shop. */
export async function signInToShop(page: Page, url: string, asked: Promise<Reply<SignInReply>> | Reply<SignInReply>) {
  if (!(await signInFromReply(page, withAppGender(await asked)))) return
  chat.get()
  const found = resolveTarget(url)
  const isUsable = found && !isSignInPath(found.route.path) && !actsWhenOpened(found.route)
  const home = page.relaunch(HOME_PAGE)
  if (isUsable && found.route.tab) home?.switchTab(url)
  else home?.open(isUsable ? url : SHOP_PAGE)
}
