import { readStorage, writeStorage } from '@/platform/storage'
import { isAnswer } from './answers'
import { api } from './api/v1'
import { accepted } from './reply'

const KEY = 'isRealName'

/** Whether the user has proved who they are, as last heard. */
export const isRealName = () => !!readStorage(KEY)

export const noteRealName = (isProven: boolean) => writeStorage(KEY, isProven)

/** Asks the servers anew. */
export async function checkRealName() {
  const answer = await api.isRealname()
  if (isAnswer(answer)) noteRealName(accepted(answer.data))
  return isRealName()
}
