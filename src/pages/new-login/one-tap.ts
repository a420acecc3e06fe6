import { addon } from '@/core/api/addon'
import type { Reply } from '@/core/api/client'
import { endpointConfig } from '@/core/config'
import { leaveSignIn } from '@/core/session/auth-guard'
import type { User } from '@/core/session/session'
import { signInFromReply } from '@/core/account/sign-in'
import { AccountFailure, oneTap, type OneTapView } from '@/platform/accounts'
import type { Page } from '@/platform/pages'

/** The owner of this phone's number, as the carrier knows it. */
export interface NumberOwner {
  phoneNumber: string
  /** 1 if the account is new. */
  status: number
  user: User
}

const OTHER_WAY_CODE = 30002

const defaultView: OneTapView = {
  title: '本机号码一键登录',
  otherTitle: '其他登录方式',
  consent: {
    prefix: '我已阅读并同意',
    items: [
      { title: '《用户协议》', url: `${endpointConfig.app_url}/share/app/kvra_yhxy.html` },
      { title: '《隐私政策》', url: `${endpointConfig.app_url}/share/app/kvra_yszc.html` },
    ],
    suffix: '并使用本机号码登录',
  },
}

/**
 * Opens the carrier's view, and asks the server whose number this is. Returns undefined if the phone doesn't support
 * that, or if the user has left the view.
 */
export async function askCarrier({ otherWay, ...changes }: Partial<OneTapView> & { otherWay?(): void } = {}) {
  if (!(await oneTap.check())) return undefined
  try {
    return await addon.phoneLogin.reply<NumberOwner>(await oneTap.authorise({ ...defaultView, ...changes }))
  } catch (failure) {
    if (!(failure instanceof AccountFailure)) throw failure
    if (failure.code === OTHER_WAY_CODE) otherWay?.()
    return undefined
  }
}

/** Signs in the owner of the number. New users are first asked for their profile. */
export async function signInByNumber(page: Page, reply: Reply<NumberOwner>) {
  const entered = await signInFromReply(page, reply)
  if (Number(entered?.status) === 1) page.replace('/pages/new-login/improveInfo')
  else if (entered) leaveSignIn()
}
