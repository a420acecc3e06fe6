import { ask } from '@/platform/dialogs'
import { topPage, type Page } from '@/platform/pages'
import { addon } from '../api/addon'
import { SignInNeeded } from '../api/failures'
import { lookUp } from '../api/look-up'
import { hasProvenName, isNameStoredAsProven } from './real-name'
import { session, signedIn } from '../session/session'

/** Returns whether the user has proved their identity. If not, offers to open the page for that. */
export function requireRealName(page = topPage()) {
  askingPage = page
  return (sharedQuestion ??= askForRealName().finally(() => (sharedQuestion = undefined)))
}
/** The question that the user is being asked. Several taps share it, and it belongs to the page of the last tap. */
let sharedQuestion: Promise<boolean> | undefined
let askingPage: Page | undefined
const askForRealName = async () => (await hasProvenName()) || offerStep('实名认证', '/pages/my/realName', askingPage)

/** Returns whether a phone number is bound. If not, offers to open the page for that. */
export async function requireMobile() {
  if (!signedIn()) throw new SignInNeeded()
  return !!session.vuex_user.mobile || offerStep('绑定手机号', '/pages/new-login/phoneBind?appleBind=1')
}

/**
 * Tells the user what is missing, such as a phone number, and offers to open the page for it. Does nothing if the user
 * has turned to another page meanwhile.
 */
async function offerStep(step: string, target: string, page = topPage()) {
  const question = { title: '提示', content: `该功能需要${step}后方可使用\n请先前往${step}` }
  if (page === topPage() && (await ask(question))) page?.open(target)
  return false
}

/**
 * Returns whether the user may open the pages for runners of a race. They must have proved their identity, or the
 * servers must know them as a runner: runners who entered with a passport can't prove their identity. If this can't be
 * checked now, the pages open, and show what they can.
 */
export async function requireRunner(page = topPage()) {
  if (isNameStoredAsProven()) return true
  const race = await lookUp(() => addon.matchInfo({ match_id: '' }))
  return race?.isRefused ? requireRealName(page) : true
}
