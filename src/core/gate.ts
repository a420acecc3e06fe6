import { toast } from '@/platform/dialogs'
import { isOnTop, open } from '@/platform/pages'
import { writeStorage } from '@/platform/storage'
import { signedIn } from './session'

const SIGN_IN = '/pages/new-login/phoneLogin'
let leading = false

/** Runs the action for somebody who is signed in. A guest is led to the sign-in page, once for however many taps. */
export function isLogin(action: () => void) {
  if (signedIn()) return action()
  if (leading) return
  leading = true
  toast('请先登录', { duration: 1000 })
  writeStorage('agreementshow', 'true')
  setTimeout(() => {
    leading = false
    if (!signedIn() && !isOnTop(SIGN_IN)) open(SIGN_IN)
  }, 1000)
}
