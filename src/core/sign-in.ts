import { authorise } from '@/platform/accounts'
import { ask, toast } from '@/platform/dialogs'
import { back, open, pageStack, relaunch, switchTab } from '@/platform/pages'
import { $api } from './api/addon'
import { accepted, type Reply } from './reply'
import { changeUser, vuex, type User } from './session'

const HOME = '/pages/index/index'

/** From now on this is who uses the app. */
export function enter(user: User) {
  vuex('vuex_user', user)
  vuex('vuex_token', user.token)
}

/** Lets in whom the reply names, and answers its data. Without a token nobody is in, whatever its code says. */
export function admit<Data extends { token?: string; user?: User }>({ code, msg, data }: Reply<Data | null>) {
  if (Number(code) !== 0 && data?.user?.token) enter(data.user)
  else if (Number(code) !== 0 && data?.token) vuex('vuex_token', data.token)
  else return void toast(msg)
  return data
}

/** Fetches the record of whoever is signed in; answers whether it came. What only this phone knows of them stays. */
export async function fetchUser() {
  const reply = await $api.getUserIndex<{ userInfo: User }>({ apptype: '', platform: '' })
  if (accepted(reply)) changeUser(reply.data.userInfo)
  return accepted(reply)
}

/** What they show would be lost with them. */
const UNSAVED = ['pages/sport/runStart', 'pages/sport/runStartAndroid', 'pages/sport/finish']

const findUnsaved = () => pageStack.value.findLastIndex(({ route }) => UNSAVED.includes(route.path))

/** Leads on from a sign-in: back to a workout that waits for it, else to the home tab. No tab shows what it showed a guest. */
export function goOn() {
  const waiting = findUnsaved()
  if (waiting < 0) relaunch(HOME)
  else back(pageStack.value.length - 1 - waiting)
}

/** Nobody loses a workout unasked by leaving the sign-in. */
const mayLeave = async () =>
  findUnsaved() < 0 ||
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

/** Completes a sign-in whose token is stored: fetches the user's record and leads on. */
export async function success() {
  if (await fetchUser()) goOn()
}

/** Signs in with the phone's WeChat account. */
export async function goAppLogin() {
  const granted = await authorise('weixin').catch(() => undefined)
  if (!granted) return toast('授权失败！')
  const { code, scope } = granted
  const reply = await $api.goAppLogin<{ user?: User; third?: object }>({ code, scope })
  if (!accepted(reply)) return toast(reply.msg)
  return enterByWechat(reply.data)
}

/** A WeChat account that belongs to nobody yet goes on to the registration. */
export async function enterByWechat({ user, third }: { user?: User; third?: object }) {
  if (user?.token) {
    vuex('vuex_token', user.token)
    return success()
  }
  vuex('vuex_third', third)
  open('/pages/login/registered_login', { bind: 'bind' })
}
