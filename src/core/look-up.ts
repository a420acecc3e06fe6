import { v1 } from './api/v1'
import { evenRefused, isExpected, Refusal, SignInNeeded } from './failures'

/**
 * What is looked up so that nothing is saved twice never stands in the way of saving: where nobody can tell, this answers
 * nothing. A "no" finds nothing either, for many servers refuse to show what is empty.
 */
export async function lookUp<Found>(look: () => Promise<Found>): Promise<LookUp<Found> | undefined> {
  try {
    return { found: await look() }
  } catch (error) {
    // Nothing can be saved then, either.
    if (error instanceof SignInNeeded) throw error
    if (error instanceof Refusal) return { isRefused: true }
    if (!isExpected(error)) reportError(error)
    return undefined
  }
}

/**
 * The same for what goes again by itself: one reply that got lost must not make it count twice. Where no other question
 * gets through either, what is sent would get lost as well, so this fails.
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

/** Whether a record says what was typed: servers tidy that up. */
export const isSameText = (one: unknown, other: unknown) => plain(one) === plain(other)
const plain = (text: unknown) =>
  String(text ?? '')
    .replace(/\s+/g, ' ')
    .trim()
    .toUpperCase()
