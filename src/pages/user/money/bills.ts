import { REFUND_CHOICES } from '../refund/refunds'
import { accountName, wordAt } from './accounts'

/** One change of the balance. */
export interface Bill {
  id: number
  type: string
  /** Id of the order, recharge, withdrawal or refund that has changed the balance. */
  service_ids: number | string
  /** Negative if money left the wallet. */
  money: string
  /** Balance after this change. */
  after?: string
  memo?: string
  createtime: number
}

const BILL_KINDS: Partial<Record<string, string>> = {
  pay: '商品交易',
  recharge: '充值',
  withdraw: '提现',
  refund: '退款',
}
export const billKindText = ({ type }: Pick<Bill, 'type'>) => BILL_KINDS[type] ?? '系统'

export const withPlusSign = (money: string) => (Number(money) > 0 ? `+${money}` : money)

/** The order, recharge, withdrawal or refund behind a bill. Each of these kinds has other fields. */
export interface BillRecord {
  bill_no?: string
  /** Code of a bank account or of a payment method. */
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

const PAYMENT_METHODS: Partial<Record<string, string>> = { alipay: '支付宝', wechat: '微信' }
const RECORD_STATES: Partial<Record<string, string>> = { created: '申请中', successed: '成功', rejected: '已拒绝' }
const REFUND_TYPES = ['无需退货', '退货退款']

const wayName = (code: string | number | null = '') => PAYMENT_METHODS[String(code).toLowerCase()] ?? accountName(code)

export const factsOf = (record: BillRecord) =>
  [
    ['账户', [wayName(record.type), record.account].filter(Boolean).join(' ')],
    ['到账金额', record.money && `¥${record.money}`],
    ['服务费', Number(record.handingfee) > 0 && `¥${record.handingfee}`],
    ['状态', RECORD_STATES[record.status ?? ''] ?? record.status],
    ['退款类型', wordAt(REFUND_TYPES, record.refund_type)],
    ['退款原因', wordAt(REFUND_CHOICES.reason, record.reason)],
    ['订单编号', record.order_no],
    ['备注', record.memo],
    ['流水号', record.bill_no],
  ] as const
