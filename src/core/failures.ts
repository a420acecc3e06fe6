import { toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { leadToSignIn } from './entrance'

/** The servers said no; the message is their own, and may be empty. */
export class Refusal extends Error {
  override name = 'Refusal'

  constructor(
    message = '',
    /** What came with it. */
    readonly data?: unknown,
  ) {
    super(message)
  }
}

/** Nobody is signed in, or the session has lapsed: neither a yes nor a no. */
export class SignInNeeded extends Error {
  override name = 'SignInNeeded'
}

/** What the servers and the network do in the ordinary course of things. Everything else is a fault of the app. */
export const isExpected = (error: unknown) =>
  error instanceof Refusal || error instanceof SignInNeeded || error instanceof HttpFailure

/** Many servers refuse to show what is empty. Whether a "no" says that, only its words tell. */
export const meansEmpty = (error: unknown): error is Refusal =>
  error instanceof Refusal && /^$|暂无|还没有|(没有|无)(找到|更多|数据|记录|内容)|为空/.test(error.message)

/** Nobody knows what has come of it. Busy servers say that they have put it off, and people must read that. */
export const isLost = (error: unknown) => error instanceof HttpFailure && !error.words

/** What to tell the user. */
export function reasonOf(error: unknown) {
  if (error instanceof Refusal) return error.message || '没有成功，请稍后再试'
  if (error instanceof SignInNeeded) return '登录后就能看到'
  if (error instanceof HttpFailure && error.words) return error.words
  return navigator.onLine ? '没有加载出来，请稍后再试' : '没有网络，内容没有加载出来'
}

/** For what nobody waits for: when the servers or the network refuse it, it answers nothing, and all stays as it is. */
export async function inBackground<Result>(run: () => Promise<Result>) {
  try {
    return await run()
  } catch (error) {
    if (!isExpected(error)) throw error
    return undefined
  }
}

/** Some endpoints bring their data beside a "no" as well. */
export const evenRefused = <Data>(asked: Promise<Data>) =>
  asked.catch((error: unknown) => {
    if (error instanceof Refusal) return error.data as Data | undefined
    throw error
  })

/**
 * What nobody has caught ends here, in one place for all pages: a "no" and a lost network are said, a missing session
 * leads to the sign-in. Answers false for a fault of the app, of which the user can make nothing.
 */
export function showFailure(error: unknown) {
  if (error instanceof SignInNeeded) leadToSignIn()
  else if (error instanceof Refusal) toast(reasonOf(error))
  else if (error instanceof HttpFailure) toast(error.reason === 'abort' ? '' : error.reason)
  return isExpected(error)
}
