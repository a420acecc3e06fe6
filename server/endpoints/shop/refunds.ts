import { endpoints, listOf, paged, photoUrl, refuse, type Fields } from '../../api'
import { unixSeconds, timeText } from '../../data/dates'
import { personOf } from '../../data/people/people'
import { purchaseOf } from '../../data/shop/purchases'
import {
  askAgain,
  askPlatform,
  askRefund,
  moveRefund,
  refundOf,
  refundsOf,
  sendBack,
  showRefund,
  type Refund,
  type RefundState,
} from '../../data/shop/refunds'
import { COURIERS, lineOf } from './orders'

const STATES: Record<RefundState, number> = {
  asked: 0,
  agreed: 1,
  refused: 2,
  platform: 3,
  done: 4,
  closed: 5,
  returning: 6,
}
const couriers = Object.entries(COURIERS).map(([code, { name }]) => ({ code, name }))

function rowOf(refund: Refund) {
  const { id, purchase, line, state, times } = refund
  const text = (name: RefundState) => (times[name] ? timeText(times[name]) : '')
  const time = (name: RefundState) => (times[name] ? unixSeconds(times[name]) : null)
  return {
    id,
    state: STATES[state],
    createtime: time('asked'),
    agreetime: time('agreed'),
    returntime: time('returning'),
    rejecttime_text: text('refused'),
    completetime_text: text('done'),
    closingtime_text: text('closed'),
    config: { autoagree: 2, returntime: 7, receivingtime: 7 },
    kuaidi: couriers,
    type_text: refund.withGoods ? '退货退款' : '仅退款',
    expressType: Number(refund.hasGoods),
    type: Number(refund.withGoods),
    reason: refund.reason,
    price: refund.yuan.toFixed(2),
    images: refund.photos.map(photoUrl),
    refund_content: refund.note,
    goods_number: purchase.lines.length,
    freight_type: 1,
    express_no: refund.parcel?.number ?? '',
    goods: lineOf(line, purchase.freight),
    shop: { id: purchase.shop.id, shopname: purchase.shop.name },
  }
}

function readAsked(fields: Fields) {
  const { expressType, type, reason, images, refund_content: note = '' } = fields
  const yuan = Number(fields.money ?? fields.price)
  if (!(yuan >= 0)) refuse('请填写正确的退款金额')
  const photos = listOf(images)
  return { hasGoods: expressType === '1', withGoods: type === '1', reason: Number(reason), yuan, note, photos }
}

export default endpoints({
  'POST /api/fenwshop/refund/addApply': ({ user, fields }) => {
    const purchase = purchaseOf(user.id, fields.order_id)
    const line = purchase.lines.find(({ id }) => id === Number(fields.goods)) ?? refuse('商品不在订单中')
    return askRefund(purchase, line, readAsked(fields)).id
  },
  'POST /api/fenwshop/refund/editRefund': ({ user, fields }) => {
    const refund = refundOf(user.id, fields.id)
    askAgain(refund, readAsked(fields))
    return refund.id
  },
  'POST /api/fenwshop/refund/refundList': ({ user, fields }) =>
    paged(refundsOf(user.id).map(showRefund).map(rowOf), fields),
  'GET /api/fenwshop/refund/getRefundInfo': ({ user, fields }) => rowOf(showRefund(refundOf(user.id, fields.id))),
  'GET /api/fenwshop/refund/closeRefund': ({ user, fields }) => {
    moveRefund(refundOf(user.id, fields.id), 'closed', { by: user.id, text: '关闭了退款申请' })
  },
  'GET /api/fenwshop/refund/arbitrationRefund': ({ user, fields }) => askPlatform(refundOf(user.id, fields.id)),
  'POST /api/fenwshop/refund/toExpress': ({ user, fields }) => {
    const { express_no: number = '', express_name: courier = '' } = fields
    const refund = refundOf(user.id, fields.id)
    if (!number || !courier) refuse('请填写运单号和快递公司')
    sendBack(refund, { courier, number })
    return refund.id
  },
  'GET /api/fenwshop/refund/getRefundLog': ({ user, fields }) =>
    refundOf(user.id, fields.id)
      .log.map(({ person, text, time }, id) => {
        const { avatar = '', nickname = '' } = personOf(person) ?? {}
        return { id, avatar, name: nickname, createtime_text: timeText(time), content: text }
      })
      .reverse(),
})
