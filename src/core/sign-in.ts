import { authorise } from '@/platform/accounts'
import { toast } from '@/platform/dialogs'
import { open, relaunch } from '@/platform/pages'
import { $api } from './api/addon'
import { accepted } from './reply'
import { vuex, type User } from './session'

/** Completes a sign-in whose token is stored: fetches the user's record and starts over at the home tab. */
export async function success() {
  const reply = await $api.getUserIndex<{ userInfo: User }>({ apptype: '', platform: '' })
  if (!accepted(reply)) return
  vuex('vuex_user', reply.data.userInfo)
  relaunch('/pages/index/index')
}

/** Signs in with the phone's WeChat account. */
export async function goAppLogin() {
  const granted = await authorise('weixin').catch(() => undefined)
  if (!granted) return toast('授权失败！')
  const { code, scope } = granted
  const reply = await $api.goAppLogin<{ user?: User; third?: object }>({ code, scope })
  if (!accepted(reply)) return toast(reply.msg)
  const { user, third } = reply.data
  if (user) {
    vuex('vuex_token', user.token)
    return success()
  }
  vuex('vuex_third', third)
  open('/pages/new-login/phoneBind', { bind: 'bind' })
}
