import type { Point } from '../../map/ground'
import { refuse } from '../../refusal'
import { inDays, minutesAfter } from '../dates'
import { addressesOf, addressOf, type Address } from '../people/addresses'
import { sampleUsers } from '../people/people'
import { grounds } from '../places/grounds'
import { cancelOrder, isHeld, markOrderPaid, placeOrder, stateOf as paymentOf, type Order } from './orders'

/** Something that people can buy with points. Some rewards also cost a little money. */
export interface Reward {
  id: number
  title: string
  points: number
  yuan: number
  /** Price in ordinary shops, in yuan. */
  market: number
  /** How many pieces there are, before `stockOf` subtracts those that users have ordered. */
  stock: number
  /** How many pieces were ordered according to the sample data. `takenOf` adds those in `orders`. */
  taken: number
  photos: string[]
  text: string
  /** Whether the reward is a ticket or a code, which isn't sent by post. */
  isVirtual?: boolean
  /** Where users have to fetch the reward. Undefined if they needn't fetch it. */
  shop?: { address: string; at: Point }
}

const [ground] = grounds

export const rewards: Reward[] = [
  {
    id: 9,
    title: '夜跑反光贴 一对',
    points: 1,
    yuan: 0,
    market: 6,
    stock: 900,
    taken: 2114,
    photos: ['goods-lightning-sun'],
    text: '贴在鞋跟或袖口，一百米外就看得见。请到自提点领取。',
    shop: { address: `${ground!.name}服务台`, at: ground!.at },
  },
  {
    id: 1,
    title: '运动水壶 700ml',
    points: 800,
    yuan: 0,
    market: 59,
    stock: 120,
    taken: 846,
    photos: ['ware-bottle-blue', 'river-dawn-jog-zhe'],
    text: '单手就能开盖，跑起来不洒。杯口够大，放得进冰块，也洗得到底。',
  },
  {
    id: 2,
    title: '速干毛巾',
    points: 500,
    yuan: 9.9,
    market: 39,
    stock: 200,
    taken: 1203,
    photos: ['ware-towel-sun', 'room-day-stretch-gu'],
    text: '30×100 厘米，比普通毛巾轻一半，挂在包上一个小时就干。',
  },
  {
    id: 3,
    title: '跑步帽',
    points: 900,
    yuan: 19,
    market: 89,
    stock: 64,
    taken: 512,
    photos: ['ware-cap-coral', 'track-day-run-man'],
    text: '帽檐软，折起来塞得进口袋。两侧网眼透气，后面有反光条。',
  },
  {
    id: 4,
    title: '缓震跑步袜 两双',
    points: 600,
    yuan: 0,
    market: 49,
    stock: 158,
    taken: 967,
    photos: ['ware-socks-mint'],
    text: '脚跟和前掌加厚，脚背透气。36 到 43 码都合脚。',
  },
  {
    id: 5,
    title: '心率手表',
    points: 3200,
    yuan: 199,
    market: 599,
    stock: 8,
    taken: 41,
    photos: ['ware-watch-violet', 'hills-dusk-run-zhe'],
    text: '全天测心率，跑步时记录距离和配速，充一次电用十二天。',
  },
  {
    id: 6,
    title: '计数跳绳',
    points: 1200,
    yuan: 0,
    market: 79,
    stock: 95,
    taken: 388,
    photos: ['ware-rope-coral'],
    text: '手柄上直接看圈数，绳长可以自己调。',
  },
  {
    id: 7,
    title: '江岸赛道纪念奖牌架',
    points: 400,
    yuan: 0,
    market: 69,
    stock: 30,
    taken: 72,
    photos: ['goods-medal-sun'],
    text: '实木挂架，能挂十二枚奖牌。请到自提点领取。',
    shop: { address: `${ground!.name}服务台`, at: ground!.at },
  },
  {
    id: 8,
    title: '游泳馆单次体验券',
    points: 60,
    yuan: 0,
    market: 45,
    stock: 500,
    taken: 1640,
    photos: ['goods-ticket-blue', 'pool-day-stretch-lu'],
    text: '兑换后券码会出现在订单里，三十天内到前台出示即可入场。',
    isVirtual: true,
  },
]
export const rewardOf = (id: number) => rewards.find(reward => reward.id === id) ?? refuse('商品不存在')

export interface PointsOrder {
  /** The points and the money that the reward costs, and whether they are paid. */
  order: Order
  reward: Reward
  address: Address
  shipped?: Date
  /** The courier and the parcel's number. */
  parcel?: { name: string; number: string }
  received?: Date
  refund?: { state: 'asked' | 'returning' | 'done' | 'refused'; words: string }
}

const DAY_MINUTES = 24 * 60
/** Orders that aren't paid within this many days are closed. */
const PAYMENT_DAYS = 3
/** Parcels count as received after this many days, even if the user doesn't confirm it. */
const RECEIPT_DAYS = 7

const orders: PointsOrder[] = []

/** A person's orders for rewards, the newest first. */
export const pointsOrdersOf = (person: number) =>
  orders
    .filter(({ order }) => order.person === person)
    .sort((a, b) => b.order.created.getTime() - a.order.created.getTime() || b.order.id - a.order.id)

export const pointsOrderOf = (person: number, id: number) =>
  orders.find(({ order }) => order.person === person && order.id === id) ?? refuse('订单不存在')

const heldOf = (reward: Reward) => orders.filter(one => one.reward === reward && isHeld(one.order)).length
export const stockOf = (reward: Reward) => reward.stock - heldOf(reward)
export const takenOf = (reward: Reward) => reward.taken + heldOf(reward)

export function stateOf({ order, shipped, received, refund }: PointsOrder) {
  const payment = paymentOf(order)
  if (payment === 'unpaid') return 'unpaid'
  if (refund) return refund.state
  if (payment === 'refunded') return 'done'
  if (payment !== 'paid') return 'closed'
  if (!shipped) return 'paid'
  return received || minutesAfter(shipped, RECEIPT_DAYS * DAY_MINUTES) < new Date() ? 'received' : 'shipped'
}

export function redeem(person: number, id: number, addressId: number, created = new Date()) {
  const reward = rewardOf(id)
  const address = { ...addressOf(person, addressId) }
  if (stockOf(reward) < 1) refuse('商品已兑完')
  const { points, yuan, title } = reward
  const minutes = PAYMENT_DAYS * DAY_MINUTES
  const order = placeOrder({ person, title: `兑换：${title}`, yuan, points, minutes, created, waits: true })
  const made: PointsOrder = { order, reward, address }
  orders.push(made)
  return made
}

export function changePointsOrderAddress(pointsOrder: PointsOrder, addressId: number) {
  if (!['unpaid', 'paid'].includes(stateOf(pointsOrder))) refuse('订单已发货，不能修改地址')
  pointsOrder.address = { ...addressOf(pointsOrder.order.person, addressId) }
}

export function confirmReceipt(pointsOrder: PointsOrder) {
  if (stateOf(pointsOrder) !== 'shipped') refuse('订单当前不能确认收货')
  pointsOrder.received = new Date()
}

export const cancelPointsOrder = ({ order }: PointsOrder) => cancelOrder(order)

const { qing } = sampleUsers
const [home] = addressesOf(qing.id)
const addSampleOrder = (id: number, days: number, time: string) => redeem(qing.id, id, home!.id, inDays(days, time))
function addPaidSampleOrder(id: number, days: number, time: string) {
  const made = addSampleOrder(id, days, time)
  markOrderPaid(made.order, made.order.created)
  return made
}
Object.assign(addPaidSampleOrder(8, -20, '20:41'), {
  shipped: inDays(-20, '20:41'),
  received: inDays(-20, '20:42'),
  parcel: { name: '券码', number: 'YYG-4701-8826' },
})
Object.assign(addPaidSampleOrder(4, -3, '21:30'), {
  shipped: inDays(-1, '15:20'),
  parcel: { name: '飞鹭速递', number: '4701260488160655' },
})
addSampleOrder(2, 0, '0:05')
