import { ask, toast } from '@/platform/dialogs'
import { isOnTop, open, topPage } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import { isRealName } from './real-name'
import { session, signedIn } from './session'

const SIGN_IN = '/pages/new-login/phoneLogin'
let leading = false

/** Runs the action for somebody who is signed in. A guest is led to the sign-in page, once for however many taps. */
export function isLogin(action: () => void) {
  if (signedIn()) return action()
  if (leading) return
  leading = true
  const page = topPage()
  toast('请先登录', { duration: 1000 })
  writeStorage('agreementshow', 'true')
  setTimeout(() => {
    leading = false
    // Who has moved on meanwhile, perhaps to the code page, is not called back.
    if (!signedIn() && topPage() === page && !isOnTop(SIGN_IN)) open(SIGN_IN)
  }, 1000)
}

/** Whether the user has proved who they are. Who hasn't is shown where to. */
export const hasRealName = async () => isRealName() || lead('实名认证', '/pages/my/realName')

/** Whether a phone is bound. Who has none is shown where to bind it. */
export const hasMobile = async () =>
  !!session.vuex_user.mobile || lead('绑定手机号', '/pages/new-login/phoneBind?appleBind=1')

async function lead(step: string, page: string) {
  if (await ask({ title: '提示', content: `该功能需要${step}后方可使用\n请先前往${step}` })) open(page)
  return false
}
