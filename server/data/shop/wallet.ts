import { refuse } from '../../refusal'
import { inDays, minutesAfter } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'

/** An account that a withdrawal is paid to. */
export interface PayAccount {
  id: number
  person: number
  bankCode: string
  bankName: string
  cardCode: string
  username: string
  mobile: string
  /** 0 for a debit card, 1 for a credit card. Accounts of payment apps have none. */
  cardType?: 0 | 1
}

export interface Withdrawal {
  id: number
  person: number
  account: PayAccount
  yuan: number
  fee: number
  created: Date
  /** Why the withdrawal was rejected. */
  memo?: string
  isRejected?: boolean
}

/** Why a balance changed, with the record behind it. */
type Cause =
  | { type: 'recharge'; method: string }
  | { type: 'withdraw'; withdrawal: Withdrawal }
  | { type: 'refund'; refund: { type: number; reason: number; order: string } }
  | { type: 'system' }

export type Bill = Cause & {
  id: number
  person: number
  /** Negative if the money left the wallet. */
  yuan: number
  title: string
  time: Date
}

const bills = recordsOfPeople<Bill>({ outliveAccount: true })
let lastId = 500

/** Adds up hundredths of a yuan, so that the sum is exact. */
const sumOf = (rows: Bill[]) => rows.reduce((sum, { yuan }) => sum + Math.round(yuan * 100), 0) / 100

export function addBill(person: number, yuan: number, title: string, cause: Cause, time = new Date()) {
  bills.push({ id: ++lastId, person, yuan, title, time, ...cause })
}

/** A person's bills, the newest first. */
export const billsOf = (person: number) =>
  bills.filter(row => row.person === person).sort((a, b) => b.time.getTime() - a.time.getTime() || b.id - a.id)

export const moneyOf = (person: number) => sumOf(billsOf(person))

/** The balance right after a bill. */
export const moneyAfter = (row: Bill) => {
  const rows = billsOf(row.person)
  return sumOf(rows.slice(rows.indexOf(row)))
}

const accounts = recordsOfPeople<PayAccount>({ outliveAccount: true })
export const accountsOf = (person: number) => accounts.filter(account => account.person === person).reverse()

export function addAccount(given: Omit<PayAccount, 'id' | 'cardType'>, cardType: 0 | 1 = 0) {
  const account: PayAccount = { ...given, id: ++lastId }
  if (!['ALIPAY', 'WECHAT'].includes(given.bankCode)) account.cardType = cardType
  accounts.push(account)
  return account
}

export function removeAccount(person: number, id: number) {
  const at = accounts.findIndex(account => account.person === person && account.id === id)
  if (at < 0) refuse('账户不存在')
  accounts.splice(at, 1)
}

/** Fee for a withdrawal, in thousandths of its sum. */
export const FEE_PER_THOUSAND = 6
const REVIEW_MINUTES = 30

const withdrawals = recordsOfPeople<Withdrawal>({ outliveAccount: true })
export const withdrawalsOf = (person: number) => withdrawals.filter(row => row.person === person).reverse()

export function stateOf({ isRejected, created }: Withdrawal) {
  if (isRejected) return 'rejected'
  return minutesAfter(created, REVIEW_MINUTES) < new Date() ? 'successed' : 'created'
}

export function withdrawMoney(person: number, yuan: number, accountId: number, created = new Date()) {
  const account = accountsOf(person).find(({ id }) => id === accountId) ?? refuse('请选择账号')
  if (!(yuan > 0) || Math.round(yuan * 100) / 100 !== yuan) refuse('请填写正确金额')
  if (yuan > moneyOf(person)) refuse('余额不足')
  const fee = Math.round((yuan * FEE_PER_THOUSAND) / 10) / 100
  const withdrawal: Withdrawal = { id: ++lastId, person, account, yuan, fee, created }
  withdrawals.push(withdrawal)
  addBill(person, -yuan, `提现到${account.bankName}`, { type: 'withdraw', withdrawal }, created)
  return withdrawal
}

/** Rejects a withdrawal. The money goes back to the wallet. */
function reject(withdrawal: Withdrawal, memo: string, time: Date) {
  Object.assign(withdrawal, { isRejected: true, memo })
  addBill(withdrawal.person, withdrawal.yuan, '提现退回', { type: 'withdraw', withdrawal }, time)
}

const { qing } = sampleUsers
const card = addAccount({
  person: qing.id,
  bankCode: 'CMB',
  bankName: '招商银行',
  cardCode: '6225 8801 2345 6702',
  username: '许青禾',
  mobile: qing.mobile,
})
const alipay = addAccount({
  person: qing.id,
  bankCode: 'ALIPAY',
  bankName: '支付宝账户',
  cardCode: qing.mobile,
  username: '许青禾',
  mobile: qing.mobile,
})
addBill(qing.id, 200, '支付宝充值', { type: 'recharge', method: 'alipay' }, inDays(-46, '20:14'))
addBill(qing.id, 88, '秋日江岸线上跑奖金', { type: 'system' }, inDays(-37, '10:00'))
addBill(
  qing.id,
  39,
  '退款：速干毛巾',
  { type: 'refund', refund: { type: 0, reason: 2, order: '2026111900000871' } },
  inDays(-34, '16:22'),
)
withdrawMoney(qing.id, 100, card.id, inDays(-30, '12:31'))
reject(withdrawMoney(qing.id, 60, alipay.id, inDays(-12, '9:05')), '账户姓名不符', inDays(-11, '15:40'))
