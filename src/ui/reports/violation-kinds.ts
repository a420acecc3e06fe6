import { addon } from '@/core/api/addon'
import { parseList, readStorageAs } from '@/core/api/records'
import { writeStorage } from '@/platform/storage'

const blank = { id: 0, penalty_name: '' }
type Kind = typeof blank

/**
 * Storage key. The kinds of violations are stored on the phone, so that they can also be reported without a network.
 */
const KINDS_KEY = 'violationKinds'
export const readViolationKinds = () => readStorageAs<Kind[]>(KINDS_KEY, [blank])

export async function refreshViolationKinds() {
  writeStorage(KINDS_KEY, parseList(await addon.getPenaltyType<Kind[]>(), blank))
}
