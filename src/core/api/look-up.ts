import { v1 } from './v1'
import { dataEvenIfRefused, isExpected, Refusal, SignInNeeded } from './failures'

/**
 * Looks whether the servers already have a record, so that it isn't saved twice. Returns undefined if that can't be
 * found out, so that the record can be saved all the same. A refusal counts as not found, as many servers refuse to
 * show an empty list.
 */
export async function lookUp<Found>(look: () => Promise<Found>): Promise<LookUpResult<Found> | undefined> {
  try {
    return { found: await look() }
  } catch (error) {
    // Without a session, saving the record would fail, too. So the caller gets the error.
    if (error instanceof SignInNeeded) throw error
    if (error instanceof Refusal) return { isRefused: true }
    if (!isExpected(error)) reportError(error)
    return undefined
  }
}

/**
 * Looks whether the servers already have a record, with several tries: one lost reply must not make data that is sent
 * again automatically count twice. After a failed try, another request tests the connection. Throws if that one fails,
 * too, as sending the data would then fail as well.
 */
export async function lookUpWithRetries<Found>(look: () => Promise<Found>) {
  for (let tries = 5; tries; tries--) {
    const seen = await lookUp(look)
    if (seen) return seen
    await dataEvenIfRefused(v1.homeIndex())
  }
  return undefined
}

export interface LookUpResult<Found> {
  found?: Found | undefined
  isRefused?: true
}

/** Whether two texts are the same except for blanks and capital letters, which servers may change. */
export const isSameText = (one: unknown, other: unknown) => plain(one) === plain(other)
const plain = (text: unknown) =>
  String(text ?? '')
    .replace(/\s+/g, ' ')
    .trim()
    .toUpperCase()
