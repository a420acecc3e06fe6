import { askPhone, hasLocalServers } from './stand-in'
import { os, sys } from './system'

const NAMES = { weixin: '微信', qq: 'QQ', apple: 'Apple 账号' }

export type AccountProvider = keyof typeof NAMES

/** Whose accounts the phone signs in with: Apple's on iPhones since iOS 13, and none in a browser. */
export const hasAccounts = (provider: AccountProvider) =>
  hasLocalServers && (provider !== 'apple' || (os() === 'ios' && parseInt(sys().version) >= 13))

/** What the account's app answers; servers take it as it is. */
export interface Authorisation {
  /** Who it is, to this app. */
  openid: string
  unionid: string
  access_token: string
  code: string
  scope: string
}

/** Apple tells this beside the authorisation. */
export interface AppleUser {
  openId: string
  email: string
  fullName: { familyName: string; givenName: string }
}

export class AccountFailure extends Error {
  constructor(
    readonly errMsg: string,
    readonly code: number,
  ) {
    super(errMsg)
  }
}

const CANCELLED = 30003

/** Signs in through another app. The sample accounts are one with a phone number bound to it and one without. */
export async function authorise(provider: AccountProvider): Promise<Authorisation> {
  const answer = await askPhone(NAMES[provider], ['同意：已绑定手机号的账号', '同意：没有绑定手机号的账号', '拒绝授权'])
  const openid = ['sample-zhe', 'sample-new'][answer]
  if (!openid) throw new AccountFailure(answer < 0 ? '用户取消' : '授权失败', CANCELLED)
  return { openid, unionid: openid, access_token: openid, code: openid, scope: 'snsapi_userinfo' }
}

export const appleUser = ({ openid }: Authorisation): AppleUser => ({
  openId: openid,
  email: 'runner@example.com',
  fullName: { familyName: '许', givenName: '青禾' },
})

/** How somebody is called and looks in the other app, if they let this one know. */
export const accountProfile = async (provider: AccountProvider) =>
  (await askPhone(`${NAMES[provider]}的昵称和头像`, ['同意', '拒绝'])) === 0
    ? { nickName: '晨跑的小满', avatarUrl: '/uploads/avatar-8.png', gender: 0 }
    : undefined

/** What the carrier's full-screen view shows. */
export interface OneTapView {
  /** The button that signs in. */
  title: string
  otherTitle: string
  consent: { checked?: boolean; prefix: string; items: { title: string; url?: string }[]; suffix: string }
  /** Other ways in; the view closes when one is taken. */
  buttons?: { title: string; tap(): void }[]
}

/** The carrier's sign-in with the number of this phone. */
export const oneTap = {
  /** Whether the phone can do it at all. A browser can't: a setting lets it be tried. */
  check: async () => hasLocalServers && import.meta.env.VITE_ONE_TAP === '1',
  /** Fails with code 30002 when the user takes another way, 30003 when the view was closed. */
  async authorise({ title, otherTitle, buttons = [] }: OneTapView) {
    const answer = await askPhone('运营商一键登录', [title, otherTitle, ...buttons.map(button => button.title)])
    // The sample servers know no carrier: the answer names the number itself.
    if (answer === 0) return { openid: 'sample-one-tap', access_token: '13800138000' }
    buttons[answer - 2]?.tap()
    throw new AccountFailure('一键登录失败', answer === 1 ? 30002 : CANCELLED)
  },
}

export type Biometric = 'fingerPrint' | 'facial'

const CHECKS = { fingerPrint: '指纹', facial: '面容' }

/** The phone's own look at who holds it. */
export const biometrics = {
  async supported(): Promise<Biometric[]> {
    const any = await window.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable()
    return any ? ['fingerPrint', 'facial'] : []
  },
  enrolled: async (kind: Biometric) => (await askPhone(`${CHECKS[kind]}录入`, ['已录入', '未录入'])) === 0,
  verify: async (kind: Biometric) => (await askPhone(`${CHECKS[kind]}认证`, ['通过', '不通过'])) === 0,
}
