import { readStorage, writeStorage } from '@/platform/storage'
import { v1 } from './api/v1'
import { Refusal } from './failures'

const KEY = 'isRealName'

/** Whether the user has proved who they are, as last heard. */
export const isRealName = () => !!readStorage(KEY)

export const noteRealName = (isProven: boolean) => writeStorage(KEY, isProven)

/** Asks the servers anew. */
export async function checkRealName() {
  try {
    await v1.isRealname()
    noteRealName(true)
  } catch (error) {
    // No answer is no "no".
    if (!(error instanceof Refusal)) throw error
    noteRealName(false)
  }
  return isRealName()
}
