import { endpoints, paged, photoUrl } from '../../api'
import { samplePhoneNumber } from '../../data/city'
import { placeOf } from '../../map/ground'
import { dateText, unixSeconds } from '../../data/dates'
import { addressesOf } from '../../data/people/addresses'
import { balanceOf } from '../../data/people/points'
import { markOrderPaid, payText } from '../../data/shop/orders'
import {
  cancelPointsOrder,
  confirmReceipt,
  changePointsOrderAddress,
  pointsOrderOf,
  pointsOrdersOf,
  redeem,
  rewardOf,
  rewards,
  stateOf,
  stockOf,
  takenOf,
  type PointsOrder,
  type Reward,
} from '../../data/shop/points-mall'
import { addressRow } from '../people/addresses'

const STATUS = {
  closed: -1,
  unpaid: 0,
  paid: 1,
  shipped: 2,
  received: 3,
  returning: 4,
  done: 5,
  asked: 6,
  refused: 7,
}
const statusOf = (one: PointsOrder) => STATUS[stateOf(one)]

const rowOf = (reward: Reward) => ({
  id: reward.id,
  name: reward.title,
  thumb: photoUrl(reward.photos[0]!),
  scoreprice: reward.points,
  money: String(reward.yuan),
})

function deliveryOf({ shop }: Reward) {
  const [lng, lat] = shop ? placeOf(shop.at) : ['', '']
  return { delivery_method: shop ? 2 : 1, lat: String(lat), lng: String(lng) }
}

const detailOf = (reward: Reward) => ({
  ...rowOf(reward),
  market_price: reward.market.toFixed(2),
  pics_text: reward.photos.map(photoUrl),
  stock: stockOf(reward),
  usenum: takenOf(reward),
  body: `<p>${reward.text}</p>`,
  type: reward.isVirtual ? '1' : '0',
  store_address: reward.shop?.address ?? '',
  ...deliveryOf(reward),
})

const timeOf = (date?: Date) => (date ? unixSeconds(date) : 0)

const orderOf = (one: PointsOrder) => {
  const { order, reward, address, parcel, refund } = one
  return {
    id: order.id,
    order_id: order.number,
    status: statusOf(one),
    shop_id: 1,
    createtime: unixSeconds(order.created),
    delivertime: timeOf(one.shipped),
    taketime: timeOf(one.received),
    dealtime_text: refund ? dateText(new Date()) : '',
    address_info: addressRow(address),
    store_addr: reward.shop?.address ?? '',
    ...deliveryOf(reward),
    virtual_name: parcel?.name ?? '',
    virtual_sn: parcel?.number ?? '',
    refund_content: refund?.words ?? '',
    order_goods: [
      {
        id: order.id,
        order_id: order.id,
        goods_id: reward.id,
        goods_name: reward.title,
        goods_thumb: photoUrl(reward.photos[0]!),
        score: order.points,
        money: String(order.yuan),
        buy_num: 1,
      },
    ],
  }
}

/**
 * Returns the wide version of a picture of goods, as the list of the mall shows wide pictures. Other pictures have only
 * one version.
 */
const wide = (name: string) => (name.startsWith('ware-') ? `${name}-wide` : name)

const banners = ['wide-track-day-sprint-qing', 'wide-river-dusk-run-man-gu']

export default endpoints({
  'GET /api/v1/zovazovi/index/banner': () => banners.map((name, at) => ({ id: at + 1, thumb: photoUrl(name) })),
  'GET /api/v1/zovazovi/Index/list': () => ({
    data: rewards.map(reward => ({ ...rowOf(reward), thumb: photoUrl(wide(reward.photos[0]!)) })),
  }),
  'GET /api/v1/zovazovi/Index/getUserInfo': ({ user }) => ({ score: balanceOf(user.id, 'points') }),
  'GET /api/v1/zovazovi/Index/detail': ({ fields }) => detailOf(rewardOf(Number(fields.id))),
  'GET /api/v1/zovazovi/Index/getAddr': ({ user }) => {
    const [address] = addressesOf(user.id)
    return address ? addressRow(address) : ''
  },

  'POST /api/v1/zovazovi/index/createOrderOne': ({ user, fields }) => {
    const { order } = redeem(user.id, Number(fields.id), Number(fields.address_id))
    return { orderid: order.id, order_no: order.number }
  },
  'POST /api/v1/zovazovi/index/pay': ({ user, fields }) => {
    const { order } = pointsOrderOf(user.id, Number(fields.order_id))
    const paymentData = payText(order)
    if (order.yuan) return paymentData
    markOrderPaid(order)
  },

  'POST /api/v1/zovazovi/index/orderList': ({ user, fields }) => {
    const wanted = Number(fields.status)
    const rows = pointsOrdersOf(user.id).filter(one => {
      const status = statusOf(one)
      return wanted === -1 ? status !== -1 : wanted === 4 ? status >= 4 : status === wanted
    })
    return paged(rows.map(orderOf), fields)
  },
  'GET /api/v1/zovazovi/index/orderDetail': ({ user, fields }) => orderOf(pointsOrderOf(user.id, Number(fields.id))),
  'POST /api/v1/zovazovi/index/cancelOrder': ({ user, fields }) =>
    cancelPointsOrder(pointsOrderOf(user.id, Number(fields.order_id))),
  'POST /api/v1/zovazovi/index/orderSign': ({ user, fields }) =>
    confirmReceipt(pointsOrderOf(user.id, Number(fields.order_id))),
  'POST /api/v1/zovazovi/index/saveAddress': ({ user, fields }) =>
    changePointsOrderAddress(pointsOrderOf(user.id, Number(fields.order_id)), Number(fields.address_id)),
  'GET /api/v1/zovazovi/index/afterSale': () => ({
    content: `收到商品七天内可以申请售后。请保留包装，并联系客服 ${samplePhoneNumber(88_602_100)}，工作日 9:00 至 18:00。`,
  }),
})
