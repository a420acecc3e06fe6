import type { SupplyRow } from './supply-form'

/** A request for more goods from a supply point. */
export type SupplyRequest = SupplyRow & { apply_people: string; apply_time: number }

interface Look {
  label: string
  isBad?: boolean
  /** What the user can do with a request for goods in this state. If this is missing, they can only submit a new one. */
  acts?: ('revoke' | 'sign' | 'refuse')[]
}

const looks: Look[] = [
  { label: '待审批', acts: ['revoke'] },
  { label: '已批准', acts: ['sign', 'refuse'] },
  { label: '已拒绝', isBad: true },
  { label: '已撤销' },
  { label: '已签收' },
  { label: '已拒收', isBad: true },
]
export const lookOf = ({ status }: SupplyRequest): Look => looks[Number(status)] ?? { label: '已拒收' }
