import { readStorage, writeStorage } from '@/platform/storage'
import { isRecord } from './answers'
import { api } from './api/v1'
import { accepted } from './reply'

const KEY = 'isRealName'

/** Whether the user has proved who they are, as last heard. */
export const isRealName = () => !!readStorage(KEY)

/** Asks the servers anew. A web page in place of their answer, as a hotel's network sends one, says nothing. */
export async function checkRealName() {
  const { data } = await api.isRealname()
  if (isRecord(data)) writeStorage(KEY, accepted(data))
  return isRealName()
}
