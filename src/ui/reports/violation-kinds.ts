import { addon } from '@/core/api/addon'
import { readKept, takeList } from '@/core/records'
import { writeStorage } from '@/platform/storage'

const blank = { id: 0, penalty_name: '' }
type Kind = typeof blank

/** What can be reported of a runner, also where no network reaches: the phone keeps it. */
const KINDS = 'violationKinds'
export const violationKinds = () => readKept<Kind[]>(KINDS, [blank])

export async function fetchViolationKinds() {
  writeStorage(KINDS, takeList(await addon.getPenaltyType<Kind[]>(), blank))
}
