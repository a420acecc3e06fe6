import { shallowRef, watch } from 'vue'
import { authorise } from '@/platform/accounts'
import { ask, toast } from '@/platform/dialogs'
import { HttpFailure, tryLater } from '@/platform/http'
import { open, relaunch, switchTab, topPage, type Page } from '@/platform/pages'
import { addon, addonWith } from './api/addon'
import type { Reply } from './api/client'
import { BINDING_PAGE, goOn, hasUnsaved, HOME_PAGE, isUnbound, isWayIn, SIGN_IN_PAGE } from './entrance'
import { inBackground, Refusal, SignInNeeded } from './failures'
import { take } from './records'
import { changeUser, startSession, clearSession, session, setSession, type User } from './session'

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
  const token = data?.user?.token || data?.token
  if (!token) throw new Refusal(msg)
  if (data.user?.id) startSession(data.user, token)
  else if (!(await letIn(token))) return undefined
  return data
}

/** The token of somebody who waits on the page on top to be let in. */
export const pendingToken = shallowRef('')

/** The next start of the app goes on with it. */
function awaitEntry(token: string) {
  pendingToken.value = token
  setSession('vuex_entering', token)
}

/**
 * Lets in whom a token stands for, and answers whether they still wait for it. What they typed to get it is used up, so a
 * lost reply asks again who they are.
 */
async function letIn(token: string) {
  awaitEntry(token)
  const isAwaited = () => pendingToken.value === token
  const stop = watch(topPage, () => awaitEntry(''), { flush: 'sync' })
  try {
    while (isAwaited()) {
      const user = await whoHas(token).catch(unlessLost)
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
    if (isAwaited()) awaitEntry('')
  }
}

function unlessLost(error: unknown) {
  if (error instanceof SignInNeeded) throw new Refusal('登录没有成功，请重新登录')
  if (!(error instanceof HttpFailure)) throw error
}

/** Whoever is there already stays where they have got to. */
export const openSignIn = () => void (isWayIn(topPage()?.route.path ?? '') || open(SIGN_IN_PAGE))

/** Goes on with a sign-in that the app was closed over. */
export async function resumeSignIn() {
  const token = session.vuex_entering
  if (!token) return
  openSignIn()
  if (!(await letIn(token))) return
  // The reply that told newcomers from others is gone.
  const { mobile, birthday } = session.vuex_user
  if (!mobile && !isUnbound()) open(BINDING_PAGE)
  else if (!birthday) open('/pages/new-login/improveInfo')
  else goOn()
}

async function whoHas(token: string) {
  const answer = await addonWith(token).getUserIndex({ apptype: '', platform: '' })
  const { userInfo } = take(answer, { userInfo: { id: 0 } as User })
  if (!userInfo.id) throw new Refusal('没有找到您的账号信息，请重新登录')
  return userInfo
}

/** Fetches the record of whoever is signed in. What only this phone knows of them stays. */
export async function fetchUser() {
  const { vuex_token: token, vuex_user: before } = session
  // The servers take whoever shows no session for a guest, and say no.
  if (!token) throw new SignInNeeded()
  const user = await whoHas(token)
  // Somebody else may use the app by now.
  if (session.vuex_token !== token) return
  // What was changed here meanwhile is newer.
  const isOld = (field: string) => Reflect.get(session.vuex_user, field) !== Reflect.get(before, field)
  changeUser(Object.fromEntries(Object.entries(user).filter(([field]) => !isOld(field))))
}

/** The record may have changed on another phone: a new number, a new name. */
export const renewUser = () => inBackground(fetchUser)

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
  if (await mayLeave()) switchTab(HOME_PAGE)
}

/** The same for somebody who wants to be nobody there. */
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
  return enterByWechat(page, addon.goAppLogin({ code, scope }))
}

/** A WeChat account that belongs to nobody yet goes on to the registration. */
export async function enterByWechat(page: Page, asked: Promise<unknown>) {
  const { user, third } = take(await asked, { user: {} as Partial<User>, third: {} })
  if (!page.isOnTop()) return
  if (user.token) return (await letIn(user.token)) && goOn()
  setSession('vuex_third', third)
  page.open('/pages/login/registered_login', { bind: 'bind' })
}
