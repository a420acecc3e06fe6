import { shallowRef, watch } from 'vue'
import { authorise } from '@/platform/accounts'
import { ask, toast } from '@/platform/dialogs'
import { HttpFailure, tryLater } from '@/platform/http'
import { open, relaunch, switchTab, topPage, type Page } from '@/platform/pages'
import { addon, addonWith } from '../api/addon'
import type { Reply } from '../api/client'
import {
  BINDING_PAGE,
  leaveSignIn,
  hasUnsaved,
  HOME_PAGE,
  hasDeclinedBinding,
  isSignInPath,
  SIGN_IN_PAGE,
} from '../session/auth-guard'
import { inBackground, Refusal, SignInNeeded } from '../api/failures'
import { parseRecord } from '../api/records'
import { updateUser, startSession, clearSession, session, setSession, type User } from '../session/session'

/**
 * Signs in the user whom a reply names, and returns the data of the reply. Throws if the reply has no token, even if
 * its code means success. If the user has left the page meanwhile, returns undefined and changes nothing.
 */
export async function signInFromReply<Data extends { token?: string; user?: User }>(
  page: Page,
  asked: Promise<Reply<Data | null>> | Reply<Data | null>,
) {
  const { msg, data } = await asked
  if (!page.isOnTop()) return undefined
  const token = data?.user?.token || data?.token
  if (!token) throw new Refusal(msg)
  if (data.user?.id) startSession(data.user, token)
  else if (!(await signInWith(token))) return undefined
  return data
}

/** Token of a sign-in that is still loading the user's record on the top page; otherwise empty. */
export const pendingToken = shallowRef('')

/** Stores the token of a sign-in under way, so that the next start of the app can continue it. */
function setPendingToken(token: string) {
  pendingToken.value = token
  setSession('vuex_entering', token)
}

/**
 * Loads the user to whom a token belongs, and signs them in. Returns false if the user has left the page meanwhile. If
 * a reply gets lost, tries again, as the code that was exchanged for the token can't be used twice.
 */
async function signInWith(token: string) {
  setPendingToken(token)
  const isAwaited = () => pendingToken.value === token
  const stop = watch(topPage, () => setPendingToken(''), { flush: 'sync' })
  try {
    while (isAwaited()) {
      const user = await fetchUserOf(token).catch(throwUnlessLost)
      if (!isAwaited()) break
      if (user) {
        startSession(user, token)
        return true
      }
      toast('网络不稳定，正在继续登录')
      await new Promise<void>(resolve => tryLater(resolve, 3000))
    }
    return false
  } finally {
    stop()
    if (isAwaited()) setPendingToken('')
  }
}

function throwUnlessLost(error: unknown) {
  if (error instanceof SignInNeeded) throw new Refusal('登录没有成功，请重新登录')
  if (!(error instanceof HttpFailure)) throw error
}

/** Opens the sign-in page, unless the user is already at one of the steps of a sign-in. */
export const openSignIn = () => void (isSignInPath(topPage()?.route.path ?? '') || open(SIGN_IN_PAGE))

export async function continueInterruptedSignIn() {
  const token = session.vuex_entering
  if (!token) return
  openSignIn()
  if (!(await signInWith(token))) return
  // The reply that told whether the user is new is lost. So the user's record tells what they still have to enter.
  const { mobile, birthday } = session.vuex_user
  if (!mobile && !hasDeclinedBinding()) open(BINDING_PAGE)
  else if (!birthday) open('/pages/new-login/improveInfo')
  else leaveSignIn()
}

async function fetchUserOf(token: string) {
  const answer = await addonWith(token).getUserIndex({ apptype: '', platform: '' })
  const { userInfo } = parseRecord(answer, { userInfo: { id: 0 } as User })
  if (!userInfo.id) throw new Refusal('没有找到您的账号信息，请重新登录')
  return userInfo
}

/** Loads the record of the signed-in user. Fields that are only stored on this phone don't change. */
export async function fetchUser() {
  const { vuex_token: token, vuex_user: before } = session
  // Without a token, the servers would refuse the request as that of a guest.
  if (!token) throw new SignInNeeded()
  const user = await fetchUserOf(token)
  // Another user may have signed in meanwhile.
  if (session.vuex_token !== token) return
  // Fields that were changed here during the request are newer than the reply.
  const isOld = (field: string) => Reflect.get(session.vuex_user, field) !== Reflect.get(before, field)
  updateUser(Object.fromEntries(Object.entries(user).filter(([field]) => !isOld(field))))
}

/** Reloads the user's record in the background, as their number or name may have changed on another phone. */
export const reloadUser = () => inBackground(fetchUser)

/** Returns whether the user may leave the sign-in. If an unsaved workout would be lost, asks the user first. */
const mayLeave = async () =>
  !hasUnsaved() ||
  ask({
    content: '你有一次运动还没有保存，离开后将丢失',
    confirmText: '仍要离开',
    cancelText: '继续登录',
    danger: true,
  })

/** Leads to the home tab without a sign-in. */
export async function skipSignIn() {
  if (await mayLeave()) switchTab(HOME_PAGE)
}

/** Opens the home tab as a guest, and forgets the last user. */
export async function enterAsGuest() {
  if (!(await mayLeave())) return
  clearSession()
  relaunch(HOME_PAGE)
}

/** Signs in with the phone's WeChat account. */
export async function goAppLogin(page: Page) {
  const granted = await authorise('weixin').catch(() => undefined)
  if (!granted) return toast('授权失败！')
  const { code, scope } = granted
  return signInByWechat(page, addon.goAppLogin({ code, scope }))
}

/** Signs in the user of a WeChat account. If the account belongs to no user yet, opens the registration. */
export async function signInByWechat(page: Page, asked: Promise<unknown>) {
  const { user, third } = parseRecord(await asked, { user: {} as Partial<User>, third: {} })
  if (!page.isOnTop()) return
  if (user.token) return (await signInWith(user.token)) && leaveSignIn()
  setSession('vuex_third', third)
  page.open('/pages/login/registered_login', { bind: 'bind' })
}
