import { ask } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'
import { leadToSignIn } from './entrance'
import { hasProvenName } from './real-name'
import { session, signedIn } from './session'

/** Runs the action for somebody who is signed in, and leads a guest to the sign-in. */
export function whenSignedIn(action: () => void) {
  if (signedIn()) action()
  else leadToSignIn()
}

/** Whether the user has proved who they are. Who hasn't is shown where to. */
export const hasRealName = () => (asked ??= askForRealName().finally(() => (asked = undefined)))
/** Two taps are one question. */
let asked: Promise<boolean> | undefined
const askForRealName = async () => (await hasProvenName()) || lead('实名认证', '/pages/my/realName')

/** Whether a phone is bound. Who has none is shown where to bind it. */
export const hasMobile = async () =>
  !!session.vuex_user.mobile || lead('绑定手机号', '/pages/new-login/phoneBind?appleBind=1')

async function lead(step: string, target: string) {
  const page = topPage()
  if (await ask({ title: '提示', content: `该功能需要${step}后方可使用\n请先前往${step}` })) page?.open(target)
  return false
}
