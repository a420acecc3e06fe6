import type { Reply } from '@/core/api/client'
import { chat } from '@/core/chat'
import { actsByItself, HOME_PAGE, isWayIn } from '@/core/entrance'
import { mobileNumberRule, toMobileNumber } from '@/core/form-rules'
import type { User } from '@/core/session'
import { genderFromShop } from '@/core/shop/user'
import { admit } from '@/core/sign-in'
import { pageStack, resolveTarget, type Page } from '@/platform/pages'
import { readStorage } from '@/platform/storage'

/** What the shop answers to whoever it lets in. */
export type Entered = { token: string; user?: User } | null

const SHOP = '/pages/tabBar/index/index'

/** A name, or a mobile number however it is written. */
export function readAccount(text: string) {
  const account = text.trim()
  const number = toMobileNumber(account)
  return /^[\d\s()+-]+$/.test(account.normalize('NFKC')) && mobileNumberRule.test(number) ? number : account
}

/** By which the servers reach this phone. */
export const clientId = () => readStorage<string>('fenwshop:chat_client_id') ?? null

/** The page below as an address, for the way back from a sign-in. */
export function addressBelow() {
  const below = pageStack.value.at(-2)
  if (!below) return ''
  const pairs = Object.entries(below.query).filter(([, value]) => value)
  return `/${below.route.path}?${pairs.map(pair => pair.map(text => encodeURIComponent(text ?? '')).join('=')).join('&')}`
}

/** The record in the app's own words. */
const inAppWords = ({ data, ...reply }: Reply<Entered>): Reply<Entered> => ({
  ...reply,
  data: data?.user ? { ...data, user: { ...data.user, gender: genderFromShop(data.user.gender) } } : data,
})

/** Lets in whom the shop names. The app begins anew where they came from, or in the shop. */
export async function enterShop(page: Page, url: string, asked: Promise<Reply<Entered>> | Reply<Entered>) {
  if (!(await admit(page, inAppWords(await asked)))) return
  chat.get()
  const found = resolveTarget(url)
  const isUsable = found && !isWayIn(found.route.path) && !actsByItself(found.route)
  const home = page.relaunch(HOME_PAGE)
  if (isUsable && found.route.tab) home?.switchTab(url)
  else home?.open(isUsable ? url : SHOP)
}
