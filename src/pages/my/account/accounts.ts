import { addon } from '@/core/api/addon'
import { v1 } from '@/core/api/v1'
import { isThere, parseRecord } from '@/core/api/records'
import {
  AccountFailure,
  appleUser,
  authorise,
  isProviderSupported,
  type AccountProvider,
  type Authorisation,
} from '@/platform/accounts'

export type AccountKey = 'wechat' | 'qq' | 'apple' | 'email'

/** Ways to sign in besides the mobile number. `key` is the name that the servers use. */
const accounts: { key: AccountKey; name: string }[] = [
  { key: 'wechat', name: '微信' },
  { key: 'qq', name: 'QQ' },
  { key: 'apple', name: 'Apple ID' },
  { key: 'email', name: '邮箱' },
]

/** The accounts that this phone can bind, and those that are already bound. */
export const bindableAccounts = (bound: AccountKey[]) =>
  accounts.filter(({ key }) => key === 'email' || bound.includes(key) || isProviderSupported(bindings[key][0]))

/** Returns which accounts are bound; undefined if the servers don't say. */
export async function fetchBoundAccounts(): Promise<AccountKey[] | undefined> {
  const details = await v1.getThirdDetails()
  if (!isThere(details)) return undefined
  // The servers send a list, or a text such as "wechat,qq".
  const { platform } = parseRecord(details, { platform: undefined as string[] | string | undefined })
  const bound = String(platform ?? '').split(',')
  return platform?.length ? accounts.map(({ key }) => key).filter(key => bound.includes(key)) : undefined
}

const bindings: Record<
  Exclude<AccountKey, 'email'>,
  [AccountProvider, (granted: Authorisation) => Promise<unknown>]
> = {
  wechat: ['weixin', granted => addon.getWxAppMobile(granted)],
  qq: ['qq', granted => addon.getQqAppMobile(granted)],
  apple: ['apple', granted => addon.appleBind({ authResult: granted, userInfo: appleUser(granted) })],
}

/** Binds the user's account of another app. If that app refuses or the user cancels, nothing is bound. */
export async function bindAccount(key: keyof typeof bindings) {
  const [provider, bind] = bindings[key]
  const granted = await authorise(provider).catch((failure: AccountFailure) => failure)
  if (!(granted instanceof AccountFailure)) await bind(granted)
}
