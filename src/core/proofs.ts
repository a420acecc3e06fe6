import { ask } from '@/platform/dialogs'
import { topPage, type Page } from '@/platform/pages'
import { addon } from './api/addon'
import { SignInNeeded } from './failures'
import { lookUp } from './look-up'
import { hasProvenName, isRealName } from './real-name'
import { session, signedIn } from './session'

/** Whether the user has proved who they are. Who hasn't is shown where to. */
export function requireRealName(page = topPage()) {
  asker = page
  return (asked ??= askForRealName().finally(() => (asked = undefined)))
}
/** Two taps are one question, for the page of the last. */
let asked: Promise<boolean> | undefined
let asker: Page | undefined
const askForRealName = async () => (await hasProvenName()) || lead('实名认证', '/pages/my/realName', asker)

/** Whether a phone is bound. Who has none is shown where to bind it. */
export async function requireMobile() {
  if (!signedIn()) throw new SignInNeeded()
  return !!session.vuex_user.mobile || lead('绑定手机号', '/pages/new-login/phoneBind?appleBind=1')
}

/** Whoever has turned to another page meanwhile is not asked there. */
async function lead(step: string, target: string, page = topPage()) {
  const question = { title: '提示', content: `该功能需要${step}后方可使用\n请先前往${step}` }
  if (page === topPage() && (await ask(question))) page?.open(target)
  return false
}

/**
 * Whether the user reaches what a race has for its runners. Some enter with a passport and can prove no name: whom the
 * servers know as a runner needs none. Where nobody can tell, the pages behind this say what they have.
 */
export async function requireRunner(page = topPage()) {
  if (isRealName()) return true
  const race = await lookUp(() => addon.matchInfo({ match_id: '' }))
  return race?.isRefused ? requireRealName(page) : true
}
