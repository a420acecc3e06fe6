import { readStorage, writeStorage } from '@/platform/storage'
import { v1 } from './api/v1'
import { Refusal } from './failures'
import { session } from './session'

const KEY = 'isRealName'

/** Whether the user has proved who they are, as last heard. */
export const isRealName = () => !!readStorage(KEY)

export const noteRealName = (isProven: boolean) => writeStorage(KEY, isProven)

/** Asks the servers anew, and answers what they know of somebody who has proved it. */
export async function fetchRealName() {
  const { vuex_token: token } = session
  // Somebody else may use the app by now.
  const note = (isProven: boolean) => session.vuex_token === token && noteRealName(isProven)
  try {
    const record = await v1.isRealname<{ realname: string } | null>()
    note(true)
    return record ?? undefined
  } catch (error) {
    // No answer is no "no".
    if (!(error instanceof Refusal)) throw error
    note(false)
    return undefined
  }
}

export async function checkRealName() {
  await fetchRealName()
  return isRealName()
}

/** Another phone may know more: whoever is unproven here is asked for at the servers. */
export const hasProvenName = async () => isRealName() || checkRealName()
