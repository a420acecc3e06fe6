import { bcadd, roundToCent } from '@/core/values/decimal'

/** A request to withdraw money from the wallet. */
export interface Withdrawal {
  id: number
  type: string
  account: string
  money: string
  handingfee: string
  createtime: number
  status: string
  /** Why the withdrawal was refused. */
  memo?: string | null
}

/** What a withdrawal takes out of the wallet: the amount and the fee. */
export const sumOf = ({ money, handingfee }: Withdrawal) => bcadd(Number(money) || 0, Number(handingfee) || 0)

/** Whether a withdrawal is for this amount. The servers either deduct the fee from the amount or add it. */
export const isFor = (amount: number, row: Withdrawal) => [sumOf(row), Number(row.money)].includes(amount)

/** The fee for an amount, rounded to the cent. `rate` is in thousandths. */
export const feeOf = (amount: string, rate: number) => {
  const fee = (Number(amount) * rate) / 1000
  return fee > 0 ? roundToCent(fee).toFixed(2) : 0
}

/** Why an amount can't be withdrawn; undefined if it can. The amount may be a lone ".", which is no number. */
export function faultOf(amount: string, balance: number) {
  if (!(Number(amount) > 0)) return '请填写正确金额'
  return Number(amount) > balance ? `提现金额不能超过 ${balance} 元` : undefined
}

export const rateText = (rate: number | string) => (Number(rate) > 0 ? `（费率 ${Number(rate) / 10}%）` : '')
