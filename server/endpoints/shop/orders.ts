import { endpoints, paged, photoUrl, refuse } from '../../api'
import { samplePhoneNumber } from '../../data/city'
import { unixSeconds, timeText } from '../../data/dates'
import { addressOf } from '../../data/people/addresses'
import { addressRow } from '../people/addresses'
import { photoOf } from '../../data/shop/goods'
import {
  cancelPurchase,
  WAIT_DAYS,
  goodsSum,
  hidePurchase,
  purchaseOf,
  purchasesOf,
  markPurchaseReceived,
  changePurchaseAddress,
  purchaseStateOf,
  type Courier,
  type Line,
  type Parcel,
  type Purchase,
  type PurchaseState,
} from '../../data/shop/purchases'
import { latestRefundOf, type RefundState } from '../../data/shop/refunds'

export const COURIERS: Record<Courier, { name: string; tel: string }> = {
  SF: { name: '飞鹭速递', tel: samplePhoneNumber(88_603_100) },
  JD: { name: '江岸快运', tel: samplePhoneNumber(88_603_200) },
  YT: { name: '云途速递', tel: samplePhoneNumber(88_603_300) },
}

export const STATES: Record<PurchaseState, number> = {
  unpaid: 1,
  paid: 2,
  sent: 3,
  received: 4,
  returned: 5,
  done: 6,
  closed: 7,
}
const REFUND_MARKS: Record<RefundState, number> = {
  asked: 1,
  platform: 1,
  agreed: 2,
  returning: 1,
  done: 3,
  closed: 4,
  refused: 5,
}

export const lineOf = (line: Line, freight: number) => {
  const refund = latestRefundOf(line)
  return {
    id: line.id,
    goods_id: line.goods.id,
    image: photoUrl(photoOf(line.goods, line.sku)),
    title: line.goods.title,
    difference: line.sku.options.join(' '),
    price: line.price.toFixed(2),
    number: line.number,
    actual_payment: line.paid.toFixed(2),
    discount_price: (line.price * line.number - line.paid).toFixed(2),
    freight_price: freight.toFixed(2),
    refund_status: refund ? REFUND_MARKS[refund.state] : 0,
    refund_id: refund?.id ?? 0,
  }
}

const timeOf = (name: string, time?: Date) => ({
  [name]: time ? unixSeconds(time) : null,
  [`${name}_text`]: time ? timeText(time) : '',
})

/** Where the buyer gets the goods: at their address, or at the shop's counter. */
function destinationOf({ deliveryMethod, address, shop: { counter } }: Purchase) {
  const row = addressRow(address)
  if (deliveryMethod === 'counter')
    return { ...row, address: counter?.address, location: `${counter?.lng},${counter?.lat}` }
  return { ...row, address: [address.province, address.city, address.district, address.address].join('/') }
}

const stopRow = ({ state, text, time }: Parcel['stops'][number]) => ({
  status: state,
  context: text,
  time: timeText(time),
})

export const orderRecord = (purchase: Purchase) => {
  const { order, shop, deliveryMethod, lines, freight, note, parcel, received, reviewed } = purchase
  const goods = goodsSum(purchase)
  const newest = parcel?.stops.at(-1)
  return {
    id: order.id,
    order_no: order.number,
    state: STATES[purchaseStateOf(purchase)],
    shop_id: shop.id,
    shop: { id: shop.id, shopname: shop.name },
    delivery_method: deliveryMethod === 'courier' ? 1 : 2,
    freight_type: 1,
    remarks: note,
    address: destinationOf(purchase),
    logistics: newest ? stopRow(newest) : { status: '', context: '', time: '' },
    goods: lines.map(line => lineOf(line, freight)),
    pay: {
      order_price: goods.toFixed(2),
      freight_price: freight.toFixed(2),
      discount_price: (goods + freight - order.yuan).toFixed(2),
      price: order.yuan.toFixed(2),
      actual_payment: (order.paid ? order.yuan : 0).toFixed(2),
      pay_no: order.paid ? `20${order.number}` : '',
    },
    config: WAIT_DAYS,
    ...timeOf('createtime', order.created),
    ...timeOf('paymenttime', order.paid),
    ...timeOf('delivertime', parcel?.sent),
    ...timeOf('taketime', received),
    ...timeOf('dealtime', reviewed),
  }
}

export default endpoints({
  'GET /api/fenwshop/order/getOrderList': ({ user, fields }) => {
    const state = Number(fields.state) || 0
    return paged(
      purchasesOf(user.id)
        .map(orderRecord)
        .filter(order => !state || order.state === state),
      fields,
    )
  },
  'GET /api/fenwshop/order/getOrderInfo': ({ user, fields }) => orderRecord(purchaseOf(user.id, fields.id)),
  'POST /api/fenwshop/order/cancelOrder': ({ user, fields }) => cancelPurchase(purchaseOf(user.id, fields.id)),
  'POST /api/fenwshop/order/delOrder': ({ user, fields }) => hidePurchase(purchaseOf(user.id, fields.id)),
  'POST /api/fenwshop/order/confirmOrder': ({ user, fields }) => markPurchaseReceived(purchaseOf(user.id, fields.id)),
  'POST /api/fenwshop/order/editOrderAddress': ({ user, fields }) =>
    changePurchaseAddress(purchaseOf(user.id, fields.id), addressOf(user.id, Number(fields.address_id))),
  'POST /api/fenwshop/order/getLogistics': ({ user, fields }) => {
    const { parcel } = purchaseOf(user.id, fields.id)
    if (!parcel?.courier) refuse(parcel ? '商品已备好，请到门店自提' : '卖家还没有发货')
    const { name, tel } = COURIERS[parcel.courier]
    return {
      kuaidi: { name, tel, logo: photoUrl('tile-package-sun') },
      express_no: parcel.number,
      express: parcel.stops.map((stop, id) => ({ id, ...stopRow(stop) })).reverse(),
    }
  },
})
