import { readStorage, writeStorage } from '@/platform/storage'
import { v1 } from '../api/v1'
import { Refusal } from '../api/failures'
import { session } from '../session/session'

const REAL_NAME_KEY = 'isRealName'

/** Whether the user has proved their identity, as far as this phone knows. */
export const isNameStoredAsProven = () => !!readStorage(REAL_NAME_KEY)

export const storeNameProven = (isProven: boolean) => writeStorage(REAL_NAME_KEY, isProven)

/**
 * Asks the servers whether the user has proved their identity. Returns the user's real-name record, or undefined if
 * they haven't.
 */
export async function fetchRealName() {
  const { vuex_token: token } = session
  // Another user may have signed in meanwhile.
  const note = (isProven: boolean) => session.vuex_token === token && storeNameProven(isProven)
  try {
    const record = await v1.isRealname<{ realname: string } | null>()
    note(true)
    return record ?? undefined
  } catch (error) {
    // Only a refusal means that the user hasn't proved their identity. After any other failure, the stored answer
    // stays.
    if (!(error instanceof Refusal)) throw error
    note(false)
    return undefined
  }
}

export async function checkRealName() {
  await fetchRealName()
  return isNameStoredAsProven()
}

/**
 * Whether the user has proved their identity. If this phone doesn't know of it, the servers are asked, as the user may
 * have done so on another phone.
 */
export const hasProvenName = async () => isNameStoredAsProven() || checkRealName()
