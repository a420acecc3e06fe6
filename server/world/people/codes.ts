import { refuse } from '../../refusal'

/**
 * What is sent to phones and mailboxes. The sample city has one code for everybody: some pages show their own words
 * instead of the server's, and nobody could read it there.
 */
const CODE = '246810'
const MINUTES = 5

const sent = new Map<string, { code: string; until: number }>()

export const codes = {
  /** The shop takes six digits, all others four. */
  send(purpose: string, to: string, length: 4 | 6 = 4) {
    const code = CODE.slice(0, length)
    sent.set(`${purpose} ${to}`, { code, until: Date.now() + MINUTES * 60_000 })
    return code
  },

  /** Why the code is refused, or nothing when it is right. */
  fault(purpose: string, to: string, code = '') {
    const last = sent.get(`${purpose} ${to}`)
    if (!last || last.code !== code) return '验证码不正确'
    if (last.until < Date.now()) return '验证码已过期，请重新获取'
  },

  /** A code opens one door once. */
  use(purpose: string, to: string) {
    sent.delete(`${purpose} ${to}`)
  },
}

export function checkCode(purpose: string, to: string, code?: string) {
  const fault = codes.fault(purpose, to, code)
  if (fault) refuse(fault)
}

export function takeCode(purpose: string, to: string, code?: string) {
  checkCode(purpose, to, code)
  codes.use(purpose, to)
}
