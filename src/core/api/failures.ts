import { toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { leadToSignIn } from '../session/auth-guard'

/** Thrown if the servers refuse a request. The message comes from the servers, and may be empty. */
export class Refusal extends Error {
  override name = 'Refusal'

  constructor(
    message = '',
    /** Data that came with the refusal. */
    readonly data?: unknown,
  ) {
    super(message)
  }
}

/** Thrown if nobody is signed in, or the session has expired. The request was neither accepted nor refused. */
export class SignInNeeded extends Error {
  override name = 'SignInNeeded'
}

/**
 * Whether an error comes from the servers or the network, as happens in normal use. Any other is a fault of the app.
 */
export const isExpected = (error: unknown) =>
  error instanceof Refusal || error instanceof SignInNeeded || error instanceof HttpFailure

/**
 * Whether a refusal only means that there is no data, as many servers refuse to show an empty list. This is read from
 * the message.
 */
export const meansEmpty = (error: unknown): error is Refusal =>
  error instanceof Refusal && /^$|暂无|还没有|(没有|无)(找到|更多|数据|记录|内容)|为空/.test(error.message)

/**
 * Whether a request got no reply, so that it is unknown whether it has arrived. Busy servers do reply: `words` is their
 * message for the user.
 */
export const isReplyLost = (error: unknown) => error instanceof HttpFailure && !error.words

/** Returns the message that tells the user why something failed. */
export function reasonOf(error: unknown) {
  if (error instanceof Refusal) return error.message || '没有成功，请稍后再试'
  if (error instanceof SignInNeeded) return '登录后就能看到'
  if (error instanceof HttpFailure && error.words) return error.words
  return navigator.onLine ? '没有加载出来，请稍后再试' : '没有网络，内容没有加载出来'
}

/**
 * Runs something that the user doesn't wait for. If the servers or the network fail, it returns undefined and shows no
 * message.
 */
export async function inBackground<Result>(run: () => Promise<Result>) {
  try {
    return await run()
  } catch (error) {
    if (!isExpected(error)) throw error
    return undefined
  }
}

/** Returns the data of a reply even if the servers refused the request: some endpoints send data with a refusal. */
export const dataEvenIfRefused = <Data>(asked: Promise<Data>) =>
  asked.catch((error: unknown) => {
    if (error instanceof Refusal) return error.data as Data | undefined
    throw error
  })

/**
 * Handles errors that no page has caught: shows refusals and network failures, and leads to the sign-in if there is no
 * session. For a fault of the app, about which the user can do nothing, returns false and shows nothing.
 */
export function showFailure(error: unknown) {
  if (error instanceof SignInNeeded) leadToSignIn()
  else if (error instanceof Refusal) toast(reasonOf(error))
  else if (error instanceof HttpFailure) toast(error.reason === 'abort' ? '' : error.reason)
  return isExpected(error)
}
