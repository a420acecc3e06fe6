import { refuse } from '../../refusal'

/**
 * The verification code for everybody. It is always the same: no text message or email is sent, and not every page
 * shows the server's reply, which contains the code.
 */
const CODE = '246810'
const VALID_MINUTES = 5

const sentCodes = new Map<string, { code: string; until: number }>()

export const codes = {
  /** Stores a verification code as if it had been sent, and returns it: six digits for the shop, otherwise four. */
  send(purpose: string, to: string, length: 4 | 6 = 4) {
    const code = CODE.slice(0, length)
    sentCodes.set(`${purpose} ${to}`, { code, until: Date.now() + VALID_MINUTES * 60_000 })
    return code
  },

  /** Returns why a verification code is refused, or undefined if it is right. */
  fault(purpose: string, to: string, code = '') {
    const last = sentCodes.get(`${purpose} ${to}`)
    if (!last || last.code !== code) return '验证码不正确'
    if (last.until < Date.now()) return '验证码已过期，请重新获取'
  },

  /** Makes a code invalid, as it may be used only once. */
  use(purpose: string, to: string) {
    sentCodes.delete(`${purpose} ${to}`)
  },
}

export function checkCode(purpose: string, to: string, code?: string) {
  const fault = codes.fault(purpose, to, code)
  if (fault) refuse(fault)
}

export function consumeCode(purpose: string, to: string, code?: string) {
  checkCode(purpose, to, code)
  codes.use(purpose, to)
}
