import { addon } from '@/core/api/addon'
import type { Reply } from '@/core/api/client'
import { goOn } from '@/core/entrance'
import { setSession, type User } from '@/core/session'
import { admit } from '@/core/sign-in'
import { AccountFailure, appleUser, authorise, type AccountProvider, type Authorisation } from '@/platform/accounts'
import { ask } from '@/platform/dialogs'
import { usePage, type Page } from '@/platform/pages'

/** What a page does in its own manner. */
interface Manner {
  /** The account has no phone number yet. */
  unbound?(page: Page, provider: AccountProvider, granted: Authorisation): void
  /** The other app did not let the user through. */
  refused?(provider: AccountProvider, failure: AccountFailure): void
}

const send: Record<AccountProvider, (granted: Authorisation) => Promise<Reply<{ user: User } | null>>> = {
  weixin: granted => addon.gowxLogin.reply(granted),
  qq: granted => addon.qqAppLogin.reply(granted),
  apple: granted => addon.appleLogin.reply({ authResult: granted, userInfo: appleUser(granted) }),
}

/** Signs in with an account of another app. */
export function useAccounts({ unbound = bindPhone, refused = explain }: Manner = {}) {
  const page = usePage()
  return async (provider: AccountProvider) => {
    const granted = await authorise(provider).catch((failure: AccountFailure) => failure)
    if (granted instanceof AccountFailure) return refused(provider, granted)

    const user = (await admit(page, send[provider](granted)))?.user
    if (!user) return
    setSession('vuex_third', true)
    // Apple users may keep their number to themselves: the server then leaves it out, and doesn't want one.
    const needsPhone = provider === 'apple' ? user.mobile === '' : !user.mobile
    if (needsPhone) unbound(page, provider, granted)
    else goOn()
  }
}

/** Opens the page that binds a phone number; it may tell the server which account of the other app this is. */
export function bindPhone({ open }: Page, provider: AccountProvider, account?: Authorisation) {
  if (provider === 'apple') open('/pages/new-login/phoneBindApple')
  else if (!account) open('/pages/new-login/phoneBind')
  else if (provider === 'qq') open('/pages/new-login/phoneBind', { type: 'qq' }, { openid: account.openid })
  else {
    const { openid, unionid } = account
    open('/pages/new-login/phoneBind', { type: 'wechat' }, { openid, unionid })
  }
}

/** The apps say themselves why they refuse; Apple's view does not. */
function explain(provider: AccountProvider, { errMsg }: AccountFailure) {
  if (provider === 'apple') void ask({ title: '登录失败', content: errMsg, showCancel: false })
}
