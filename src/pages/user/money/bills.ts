import { choices } from '../refund/refunds'
import { accountName, wordAt } from './accounts'

/** One change of the balance. */
export interface Bill {
  id: number
  type: string
  /** The record behind it. */
  service_ids: number | string
  /** Negative when it left the wallet. */
  money: string
  /** What was left then. */
  after?: string
  memo?: string
  createtime: number
}

const KINDS: Partial<Record<string, string>> = { pay: '商品交易', recharge: '充值', withdraw: '提现', refund: '退款' }
export const kindOf = ({ type }: Pick<Bill, 'type'>) => KINDS[type] ?? '系统'

export const signed = (money: string) => (Number(money) > 0 ? `+${money}` : money)

/** What the record behind a bill says, where it says it. */
export interface BillRecord {
  bill_no?: string
  /** An account's code, or a way to pay. */
  type?: string | number | null
  account?: string
  money?: string
  handingfee?: string
  status?: string
  memo?: string
  refund_type?: number | string
  reason?: number | string
  order_no?: string
}

const WAYS: Partial<Record<string, string>> = { alipay: '支付宝', wechat: '微信' }
const STATES: Partial<Record<string, string>> = { created: '申请中', successed: '成功', rejected: '已拒绝' }
const REFUNDS = ['无需退货', '退货退款']

const wayName = (code: string | number | null = '') => WAYS[String(code).toLowerCase()] ?? accountName(code)

export const factsOf = (record: BillRecord) =>
  [
    ['账户', [wayName(record.type), record.account].filter(Boolean).join(' ')],
    ['到账金额', record.money && `¥${record.money}`],
    ['服务费', Number(record.handingfee) > 0 && `¥${record.handingfee}`],
    ['状态', STATES[record.status ?? ''] ?? record.status],
    ['退款类型', wordAt(REFUNDS, record.refund_type)],
    ['退款原因', wordAt(choices.reason, record.reason)],
    ['订单编号', record.order_no],
    ['备注', record.memo],
    ['流水号', record.bill_no],
  ] as const
