import { authorise } from '@/platform/accounts'
import { ask, toast } from '@/platform/dialogs'
import { tryLater } from '@/platform/http'
import { relaunch, switchTab, type Page } from '@/platform/pages'
import { addon } from './api/addon'
import type { Reply } from './api/client'
import { goOn, hasUnsaved, HOME, isAwaited } from './entrance'
import { inBackground, isExpected, isNo, Refusal, SignInNeeded } from './failures'
import { take } from './records'
import { changeUser, session, signedIn, setSession, type User } from './session'

/** From now on this is who uses the app. */
export function enter(user: User) {
  setSession('vuex_user', user)
  setSession('vuex_token', user.token)
}

/**
 * Lets in whom the servers name, and answers their data. Without a token nobody is in, whatever the code says, and
 * whoever has turned to another page meanwhile stays who they were.
 */
export async function admit<Data extends { token?: string; user?: User }>(
  page: Page,
  asked: Promise<Reply<Data | null>> | Reply<Data | null>,
) {
  const { msg, data } = await asked
  if (!page.isOnTop()) return undefined
  if (data?.user?.token) enter(data.user)
  else if (data?.token) setSession('vuex_token', data.token)
  else throw new Refusal(msg)
  return data
}

/** Fetches the record of whoever is signed in. What only this phone knows of them stays. */
export async function fetchUser() {
  const { vuex_token: token, vuex_user: before } = session
  const { userInfo } = take(await addon.getUserIndex({ apptype: '', platform: '' }), { userInfo: {} as User })
  // Somebody else may use the app by now.
  if (session.vuex_token !== token) return
  // What was changed here meanwhile is newer.
  const isOld = (field: string) => Reflect.get(session.vuex_user, field) !== Reflect.get(before, field)
  changeUser(Object.fromEntries(Object.entries(userInfo).filter(([field]) => !isOld(field))))
}

/** The record may have changed on another phone: a new number, a new name. */
export const renewUser = () => inBackground(fetchUser)

/** A sign-in whose record got lost on the way is completed as soon as it can be, and that long this takes. */
export async function completeUser(): Promise<void> {
  if (!signedIn() || session.vuex_user.id !== undefined) return
  try {
    await fetchUser()
  } catch (error) {
    if (!isExpected(error)) throw error
    if (error instanceof SignInNeeded || isNo(error)) return
    return new Promise(done => tryLater(() => done(completeUser())))
  }
}

/** Nobody loses a workout unasked by leaving the sign-in. */
const mayLeave = async () =>
  !hasUnsaved() ||
  ask({
    content: '你有一次运动还没有保存，离开后将丢失',
    confirmText: '仍要离开',
    cancelText: '继续登录',
    danger: true,
  })

/** Leads to the home tab without a sign-in. */
export async function lookAround() {
  if (await mayLeave()) switchTab(HOME)
}

/** The same for somebody who wants to be nobody there. */
export async function enterAsGuest() {
  if (!(await mayLeave())) return
  setSession('vuex_token', '')
  setSession('vuex_user', {})
  relaunch(HOME)
}

/**
 * Leads on once the user's record is there. Nobody waits long for it, save where somebody's pages lie below the sign-in:
 * only the record says whether these, and what was typed there, are theirs.
 */
export async function finishSignIn() {
  const patience = isAwaited() ? 60_000 : 3000
  await Promise.race([completeUser(), new Promise(resolve => setTimeout(resolve, patience))])
  goOn()
}

/** Signs in with the phone's WeChat account. */
export async function goAppLogin(page: Page) {
  const granted = await authorise('weixin').catch(() => undefined)
  if (!granted) return toast('授权失败！')
  const { code, scope } = granted
  return enterByWechat(page, addon.goAppLogin({ code, scope }))
}

/** A WeChat account that belongs to nobody yet goes on to the registration. */
export async function enterByWechat(page: Page, asked: Promise<unknown>) {
  const { user, third } = take(await asked, { user: {} as Partial<User>, third: {} })
  if (!page.isOnTop()) return
  if (user.token) {
    setSession('vuex_token', user.token)
    return finishSignIn()
  }
  setSession('vuex_third', third)
  page.open('/pages/login/registered_login', { bind: 'bind' })
}
