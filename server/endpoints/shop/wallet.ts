import { endpoints, paged, refuse, type Fields } from '../../api'
import { dateText, unixSeconds } from '../../data/dates'
import { orderText } from '../../data/shop/payments'
import {
  accountsOf,
  addAccount,
  addBill,
  billsOf,
  FEE_PER_THOUSAND,
  moneyAfter,
  moneyOf,
  removeAccount,
  stateOf,
  withdrawMoney,
  withdrawalsOf,
  type Bill,
  type PayAccount,
  type Withdrawal,
} from '../../data/shop/wallet'

const yuanText = (yuan: number) => yuan.toFixed(2)
const RECHARGE_TITLES: Partial<Record<string, string>> = { alipay: '支付宝充值', wechat: '微信充值' }

const accountOf = ({ person: _, ...account }: PayAccount) => account

const withdrawalOf = (row: Withdrawal) => ({
  id: row.id,
  type: row.account.bankCode,
  account: row.account.cardCode,
  money: yuanText(row.yuan - row.fee),
  handingfee: yuanText(row.fee),
  createtime: unixSeconds(row.created),
  status: stateOf(row),
  memo: row.memo ?? '',
})

const billOf = (row: Bill) => ({
  id: row.id,
  type: row.type,
  service_ids: row.id,
  money: yuanText(row.yuan),
  after: yuanText(moneyAfter(row)),
  memo: row.title,
  createtime: unixSeconds(row.time),
})

/** The details of a bill, which depend on its type. */
function billDetails(row: Bill) {
  if (row.type === 'withdraw') return withdrawalOf(row.withdrawal)
  if (row.type === 'refund')
    return { refund_type: row.refund.type, reason: row.refund.reason, order_no: row.refund.order }
  return row.type === 'recharge' ? { type: row.method } : {}
}

const readAccount = ({ username = '', mobile = '', bankCode = '', bankName = '', cardCode = '' }: Fields) =>
  username && mobile && bankCode && cardCode
    ? { username, mobile, bankCode, bankName, cardCode }
    : refuse('请把账户信息填写完整')

export default endpoints({
  'POST /api/fenwshop/pay/getBalance': ({ user }) => yuanText(moneyOf(user.id)),
  'POST /api/fenwshop/pay/moneyLog': ({ user, fields }) => paged(billsOf(user.id).map(billOf), fields),
  'GET /api/fenwshop/pay/details': ({ user, fields }) => {
    const row = billsOf(user.id).find(({ id }) => id === Number(fields.id)) ?? refuse('账单不存在')
    return { ...billDetails(row), bill_no: `${dateText(row.time).replace(/\D/g, '')}${row.id}` }
  },

  'POST /api/fenwshop/pay/recharge': ({ user, fields }) => {
    const { money, type = '' } = fields
    const yuan = Number(money)
    const title = RECHARGE_TITLES[type] ?? refuse('暂不支持该支付方式')
    if (!(yuan > 0)) refuse('请输入充值金额')
    const text = orderText('钱包充值', yuan, () => addBill(user.id, yuan, title, { type: 'recharge', method: type }))
    return type === 'wechat' ? JSON.stringify({ package: text }) : text
  },
  'POST /api/fenwshop/pay/initialWithdraw': ({ user }) => {
    const [bank] = accountsOf(user.id)
    return { money: yuanText(moneyOf(user.id)), bank: bank ? accountOf(bank) : '', servicefee: FEE_PER_THOUSAND }
  },
  'POST /api/fenwshop/pay/withdraw': ({ user, fields }) => {
    withdrawMoney(user.id, Number(fields.money), Number(fields.account_id))
    return yuanText(moneyOf(user.id))
  },
  'POST /api/fenwshop/pay/withdrawLog': ({ user, fields }) => paged(withdrawalsOf(user.id).map(withdrawalOf), fields),

  'POST /api/fenwshop/pay/getPayAccount': ({ user }) => accountsOf(user.id).map(accountOf),
  'POST /api/fenwshop/pay/addPayAccount': ({ user, fields }) => {
    addAccount({ person: user.id, ...readAccount(fields) })
  },
  'GET /api/fenwshop/pay/delPayAccount': ({ user, fields }) => removeAccount(user.id, Number(fields.ids)),
})
