import { bcadd, roundToCent } from '@/core/decimal'

/** What somebody has asked to be paid out. */
export interface Withdrawal {
  id: number
  type: string
  account: string
  money: string
  handingfee: string
  createtime: number
  status: string
  /** Why it was refused. */
  memo?: string | null
}

/** What it took out of the wallet. */
export const sumOf = ({ money, handingfee }: Withdrawal) => bcadd(Number(money) || 0, Number(handingfee) || 0)

/** Whether it is what somebody asked for: the fee goes off that, or comes on top of it, as the servers like. */
export const isFor = (amount: number, row: Withdrawal) => [sumOf(row), Number(row.money)].includes(amount)

/** Of a sum at a rate in thousandths, to the cent. */
export const feeOf = (amount: string, rate: number) => {
  const fee = (Number(amount) * rate) / 1000
  return fee > 0 ? roundToCent(fee).toFixed(2) : 0
}

/** Why a sum can't be withdrawn. A point alone is no number. */
export function faultOf(amount: string, balance: number) {
  if (!(Number(amount) > 0)) return '请填写正确金额'
  return Number(amount) > balance ? `提现金额不能超过 ${balance} 元` : undefined
}

export const rateText = (rate: number | string) => (Number(rate) > 0 ? `（费率 ${Number(rate) / 10}%）` : '')
