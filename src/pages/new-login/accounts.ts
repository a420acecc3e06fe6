import { addon } from '@/core/api/addon'
import type { Reply } from '@/core/api/client'
import { leaveSignIn } from '@/core/session/auth-guard'
import { setSession, type User } from '@/core/session/session'
import { signInFromReply } from '@/core/account/sign-in'
import { AccountFailure, appleUser, authorise, type AccountProvider, type Authorisation } from '@/platform/accounts'
import { ask } from '@/platform/dialogs'
import { usePage, type Page } from '@/platform/pages'

/**
 * Lets a page react in its own way if a sign-in with WeChat, QQ or Apple is refused, or if the account has no phone
 * number.
 */
interface Handlers {
  /** Called if the account has no phone number yet. */
  unbound?(page: Page, provider: AccountProvider, granted: Authorisation): void
  /** Called if WeChat, QQ or Apple didn't let the user sign in. */
  refused?(provider: AccountProvider, failure: AccountFailure): void
}

const signInRequests: Record<AccountProvider, (granted: Authorisation) => Promise<Reply<{ user: User } | null>>> = {
  weixin: granted => addon.gowxLogin.reply(granted),
  qq: granted => addon.qqAppLogin.reply(granted),
  apple: granted => addon.appleLogin.reply({ authResult: granted, userInfo: appleUser(granted) }),
}

/** Signs the user in with their WeChat, QQ or Apple account. */
export function useAccountSignIn({ unbound = openPhoneBinding, refused = explainRefusal }: Handlers = {}) {
  const page = usePage()
  return async (provider: AccountProvider) => {
    const granted = await authorise(provider).catch((failure: AccountFailure) => failure)
    if (granted instanceof AccountFailure) return refused(provider, granted)

    const user = (await signInFromReply(page, signInRequests[provider](granted)))?.user
    if (!user) return
    setSession('vuex_third', true)
    // Apple users who hide their number needn't bind one. The server then sends no `mobile`, rather than an empty one.
    const needsPhone = provider === 'apple' ? user.mobile === '' : !user.mobile
    if (needsPhone) unbound(page, provider, granted)
    else leaveSignIn()
  }
}

/** Opens the page that binds a phone number. `account` tells the server which WeChat or QQ account this is for. */
export function openPhoneBinding({ open }: Page, provider: AccountProvider, account?: Authorisation) {
  if (provider === 'apple') open('/pages/new-login/phoneBindApple')
  else if (!account) open('/pages/new-login/phoneBind')
  else if (provider === 'qq') open('/pages/new-login/phoneBind', { type: 'qq' }, { openid: account.openid })
  else {
    const { openid, unionid } = account
    open('/pages/new-login/phoneBind', { type: 'wechat' }, { openid, unionid })
  }
}

/** Explains a refusal by Apple. WeChat and QQ show the reason themselves. */
function explainRefusal(provider: AccountProvider, { errMsg }: AccountFailure) {
  if (provider === 'apple') void ask({ title: '登录失败', content: errMsg, showCancel: false })
}
