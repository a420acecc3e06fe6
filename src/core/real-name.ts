import { readStorage, writeStorage } from '@/platform/storage'
import { api } from './api/v1'
import { accepted } from './reply'

const KEY = 'isRealName'

/** Whether the user has proved who they are, as last heard. */
export const isRealName = () => !!readStorage(KEY)

/** Asks the servers anew. */
export async function checkRealName() {
  const { data } = await api.isRealname()
  writeStorage(KEY, accepted(data))
  return accepted(data)
}
