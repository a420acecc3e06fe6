import { v1 } from './api/v1'
import { evenRefused, isExpected, Refusal, SignInNeeded } from './failures'

/**
 * Looks for a record at the servers before it is saved, so that it isn't saved twice. If that fails, returns undefined:
 * it never prevents the saving. A refusal counts as not found, as many servers refuse to show an empty list.
 */
export async function lookUp<Found>(look: () => Promise<Found>): Promise<LookUp<Found> | undefined> {
  try {
    return { found: await look() }
  } catch (error) {
    // Without a session, nothing could be saved either.
    if (error instanceof SignInNeeded) throw error
    if (error instanceof Refusal) return { isRefused: true }
    if (!isExpected(error)) reportError(error)
    return undefined
  }
}

/**
 * Like `lookUp`, for what is sent again automatically: a single lost reply must not make it count twice. Throws if no
 * other request gets through either, as what is sent then would get lost, too.
 */
export async function lookUpWell<Found>(look: () => Promise<Found>) {
  for (let tries = 5; tries; tries--) {
    const seen = await lookUp(look)
    if (seen) return seen
    await evenRefused(v1.homeIndex())
  }
  return undefined
}

export interface LookUp<Found> {
  found?: Found | undefined
  isRefused?: true
}

/** Whether two texts are the same but for blanks and capitals, which servers may change. */
export const isSameText = (one: unknown, other: unknown) => plain(one) === plain(other)
const plain = (text: unknown) =>
  String(text ?? '')
    .replace(/\s+/g, ' ')
    .trim()
    .toUpperCase()
