import { hasMockServer, simulatePhone } from './mock-phone'
import { os, sys } from './system'

const PROVIDER_NAMES = { weixin: '微信', qq: 'QQ', apple: 'Apple 账号' }

export type AccountProvider = keyof typeof PROVIDER_NAMES

/**
 * Whether users can sign in with an account of this provider. Apple's needs iOS 13. In a browser, there are only sample
 * accounts, with the mock server.
 */
export const isProviderSupported = (provider: AccountProvider) =>
  hasMockServer && (provider !== 'apple' || (os() === 'ios' && parseInt(sys().version) >= 13))

/** The reply of the provider's app. It is passed on to the servers as it is. */
export interface Authorisation {
  /** The user's id at the provider. It is different for each app. */
  openid: string
  unionid: string
  access_token: string
  code: string
  scope: string
}

/** What Apple tells about the user, besides the authorisation. */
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

const CANCELLED_CODE = 30003

/** Signs in through another app. There are two sample accounts: one is bound to a phone number, the other isn't. */
export async function authorise(provider: AccountProvider): Promise<Authorisation> {
  const answer = await simulatePhone(PROVIDER_NAMES[provider], [
    '同意：已绑定手机号的账号',
    '同意：没有绑定手机号的账号',
    '拒绝授权',
  ])
  const openid = ['sample-zhe', 'sample-new'][answer]
  if (!openid) throw new AccountFailure(answer < 0 ? '用户取消' : '授权失败', CANCELLED_CODE)
  return { openid, unionid: openid, access_token: openid, code: openid, scope: 'snsapi_userinfo' }
}

export const appleUser = ({ openid }: Authorisation): AppleUser => ({
  openId: openid,
  email: 'runner@example.com',
  fullName: { familyName: '许', givenName: '青禾' },
})

/** The user's name and picture in the other app, or undefined if they don't want to share them. */
export const accountProfile = async (provider: AccountProvider) =>
  (await simulatePhone(`${PROVIDER_NAMES[provider]}的昵称和头像`, ['同意', '拒绝'])) === 0
    ? { nickName: '晨跑的小满', avatarUrl: '/uploads/avatar-8.png', gender: 0 }
    : undefined

/** Texts and buttons of the carrier's full-screen view for the one-tap sign-in. */
export interface OneTapView {
  /** The button that signs in. */
  title: string
  otherTitle: string
  consent: { checked?: boolean; prefix: string; items: { title: string; url?: string }[]; suffix: string }
  /** Buttons for other ways to sign in. A tap on one closes the view. */
  buttons?: { title: string; tap(): void }[]
}

/** Sign-in through the mobile carrier, which knows the number of this phone. */
export const oneTap = {
  /**
   * Whether the phone supports the one-tap sign-in. No browser does, but the setting `VITE_ONE_TAP` simulates it with
   * the mock server.
   */
  check: async () => hasMockServer && import.meta.env.VITE_ONE_TAP === '1',
  /**
   * Throws an `AccountFailure` with the code 30002 if the user taps `otherTitle`, and 30003 if they tap one of
   * `buttons` or close the view.
   */
  async authorise({ title, otherTitle, buttons = [] }: OneTapView) {
    const answer = await simulatePhone('运营商一键登录', [title, otherTitle, ...buttons.map(button => button.title)])
    // The mock server can't ask a carrier for the number, so the token is the number itself.
    if (answer === 0) return { openid: 'sample-one-tap', access_token: '13800138000' }
    buttons[answer - 2]?.tap()
    throw new AccountFailure('一键登录失败', answer === 1 ? 30002 : CANCELLED_CODE)
  },
}

export type Biometric = 'fingerPrint' | 'facial'

const CHECK_NAMES = { fingerPrint: '指纹', facial: '面容' }

/** Checks by fingerprint or face that the owner is using the phone. */
export const biometrics = {
  async supported(): Promise<Biometric[]> {
    const any = await window.PublicKeyCredential?.isUserVerifyingPlatformAuthenticatorAvailable()
    return any ? ['fingerPrint', 'facial'] : []
  },
  enrolled: async (kind: Biometric) => (await simulatePhone(`${CHECK_NAMES[kind]}录入`, ['已录入', '未录入'])) === 0,
  verify: async (kind: Biometric) => (await simulatePhone(`${CHECK_NAMES[kind]}认证`, ['通过', '不通过'])) === 0,
}
