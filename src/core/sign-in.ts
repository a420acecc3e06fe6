import { authorise } from '@/platform/accounts'
import { ask, toast } from '@/platform/dialogs'
import { open, relaunch, switchTab } from '@/platform/pages'
import { addon } from './api/addon'
import type { Reply } from './api/client'
import { goOn, hasUnsaved, HOME } from './entrance'
import { Refusal } from './failures'
import { take } from './records'
import { changeUser, session, signedIn, vuex, type User } from './session'

/** From now on this is who uses the app. */
export function enter(user: User) {
  vuex('vuex_user', user)
  vuex('vuex_token', user.token)
}

/** Lets in whom the reply names, and answers its data. Without a token nobody is in, whatever its code says. */
export function admit<Data extends { token?: string; user?: User }>({ msg, data }: Reply<Data | null>) {
  if (data?.user?.token) enter(data.user)
  else if (data?.token) vuex('vuex_token', data.token)
  else throw new Refusal(msg)
  return data
}

/** Fetches the record of whoever is signed in. What only this phone knows of them stays. */
export async function fetchUser() {
  const { userInfo } = take(await addon.getUserIndex({ apptype: '', platform: '' }), { userInfo: {} as User })
  changeUser(userInfo)
}

/** A sign-in whose record got lost on the way is completed as soon as the network is there again. */
export async function completeUser() {
  if (!signedIn() || session.vuex_user.id !== undefined) return
  try {
    await fetchUser()
  } catch {
    addEventListener('online', () => void completeUser(), { once: true })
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
  vuex('vuex_token', '')
  vuex('vuex_user', {})
  relaunch(HOME)
}

/** Leads on once the user's record is there: it says whose pages wait below the sign-in. */
export async function finishSignIn() {
  await completeUser()
  goOn()
}

/** Signs in with the phone's WeChat account. */
export async function goAppLogin() {
  const granted = await authorise('weixin').catch(() => undefined)
  if (!granted) return toast('授权失败！')
  const { code, scope } = granted
  return enterByWechat(await addon.goAppLogin<{ user?: User; third?: object }>({ code, scope }))
}

/** A WeChat account that belongs to nobody yet goes on to the registration. */
export async function enterByWechat({ user, third }: { user?: User; third?: object }) {
  if (user?.token) {
    vuex('vuex_token', user.token)
    return finishSignIn()
  }
  vuex('vuex_third', third)
  open('/pages/login/registered_login', { bind: 'bind' })
}
