import { refuse } from '../../refusal'
import { samplePhoneNumber } from '../city'
import { inDays, minutesAfter } from '../dates'
import { addressesOf, type Address } from '../people/addresses'
import { sampleUsers } from '../people/people'
import { couponStateOf, heldBy, costWithCoupon, type HeldCoupon } from './coupons'
import { goodsOf, skuOf, type Goods, type Sku, type DeliveryMethod } from './goods'
import { cancelOrder, markOrderPaid, placeOrder, refundOrder, stateOf, type Order } from './orders'
import { orderText } from './payments'
import type { Shop } from './shops'

/** Goods of one kind within an order. */
export interface Line {
  id: number
  goods: Goods
  sku: Sku
  number: number
  /** Price of one piece, when it was ordered. */
  price: number
  /** What the buyer paid for all pieces, in yuan, after the coupon was deducted. */
  paid: number
  /** Whether the goods were sent back, or all of their money was refunded. */
  isReturned?: boolean
}

export type Courier = 'SF' | 'JD' | 'YT'

export interface Parcel {
  /** Undefined if the buyer fetches the goods at the shop's counter. */
  courier?: Courier
  number?: string
  sent: Date
  /** Where the parcel has been, the newest place last. */
  stops: { time: Date; state: string; text: string }[]
}

/** An order from one shop. `order` says what it costs, and whether it was paid. */
export interface Purchase {
  order: Order
  shop: Shop
  deliveryMethod: DeliveryMethod
  /**
   * A copy of the buyer's address, so that it stays the same if they edit theirs. Those who fetch the goods at the shop
   * have one, too, for their name and number.
   */
  address: Address
  lines: Line[]
  freight: number
  coupon?: HeldCoupon
  note: string
  parcel?: Parcel
  received?: Date
  reviewed?: Date
  /** Whether the buyer has deleted the order from their list. */
  isHidden?: boolean
}

/** How many days an order waits: to be paid, to be received once it was sent, and to be reviewed after that. */
export const WAIT_DAYS = { cancel: 1, receiving: 7, comment: 15 }
const DAY_MS = 86_400_000

export const purchases: Purchase[] = []

/** A person's purchases, the newest first. */
export function purchasesOf(person: number) {
  const own = purchases.filter(({ order, isHidden }) => order.person === person && !isHidden)
  own.forEach(sendPacked)
  return own.sort((a, b) => b.order.created.getTime() - a.order.created.getTime() || b.order.id - a.order.id)
}

export const purchaseOf = (person: number, id?: number | string) =>
  purchasesOf(person).find(({ order }) => order.id === Number(id)) ?? refuse('订单不存在')

export type PurchaseState = 'unpaid' | 'paid' | 'sent' | 'received' | 'returned' | 'done' | 'closed'

/**
 * The state of a purchase. Even if the buyer does nothing, unpaid ones are closed after some time, and sent ones become
 * received and later done.
 */
export function purchaseStateOf({ order, lines, parcel, received, reviewed }: Purchase): PurchaseState {
  const state = stateOf(order)
  if (state === 'unpaid') return 'unpaid'
  if (state === 'cancelled' || state === 'closed') return 'closed'
  if (state === 'refunded' || lines.every(({ isReturned }) => isReturned)) return 'returned'
  const taken = received ?? (parcel && new Date(parcel.sent.getTime() + WAIT_DAYS.receiving * DAY_MS))
  if (taken && taken <= new Date())
    return reviewed || taken.getTime() + WAIT_DAYS.comment * DAY_MS <= Date.now() ? 'done' : 'received'
  return parcel ? 'sent' : 'paid'
}

export interface WantedGoods {
  goods?: number | string
  sku?: number | string
  number?: number | string
}
export type Basket = Pick<Purchase, 'shop' | 'lines'>

/** Starts above the ids of all goods, so that a test fails if the app confuses the two. */
let lastLine = 1000

/** Groups the wanted goods by shop, at today's prices. */
export function basketsOf(wanted: WantedGoods[]): Basket[] {
  const lines = wanted.map(({ goods: id, sku: skuId, number: pieces }): Line => {
    const goods = goodsOf(id)
    const sku = skuOf(goods, skuId)
    const number = Math.max(1, Math.floor(Number(pieces)) || 1)
    return { id: ++lastLine, goods, sku, number, price: sku.price, paid: cents(sku.price * number) }
  })
  return [...new Set(lines.map(({ goods }) => goods.shop))].map(shop => ({
    shop,
    lines: lines.filter(({ goods }) => goods.shop === shop),
  }))
}

/** Rounds to cents. Half a cent is rounded up, even if the floating-point number is slightly less. */
const cents = (yuan: number) => Math.round(Number((yuan * 100).toFixed(6))) / 100

export const goodsSum = ({ lines }: Basket) => cents(lines.reduce((sum, { price, number }) => sum + price * number, 0))

export function freightOf(basket: Basket, deliveryMethod: DeliveryMethod) {
  const { yuan, freeFrom = Infinity } = basket.shop.freight
  return deliveryMethod === 'counter' || goodsSum(basket) >= freeFrom ? 0 : yuan
}

/** What a basket costs, and how much of that is for its goods and for the parcel. */
export function costOf(basket: Basket, deliveryMethod: DeliveryMethod, held?: HeldCoupon) {
  const before = { goods: goodsSum(basket), freight: freightOf(basket, deliveryMethod) }
  const { goods, freight } = held ? costWithCoupon(held.coupon, before.goods, before.freight) : before
  return { goods: cents(goods), freight, sum: cents(goods + freight) }
}

export interface ShopOrderRequest {
  basket: Basket
  note?: string
  coupon?: number
}

/** Places an order at each shop, or none at all if anything is wrong with one of them. */
export function buy(
  person: number,
  requests: ShopOrderRequest[],
  { deliveryMethod, address }: { deliveryMethod: DeliveryMethod; address: Address },
  at = new Date(),
) {
  for (const { goods, sku, number } of requests.flatMap(({ basket }) => basket.lines)) {
    if (sku.stock < number) refuse(sku.stock ? `${goods.title}仅剩 ${sku.stock} 件` : `${goods.title}已售罄`)
    if (!goods.deliveryMethods.includes(deliveryMethod))
      refuse(`${goods.title}${deliveryMethod === 'counter' ? '不支持门店自提' : '只能门店自提'}`)
  }
  const checked = requests.map(request => ({ ...request, held: couponFor(person, request) }))
  return checked.map(({ basket, note = '', held }) =>
    addPurchase(person, basket, { deliveryMethod, address, note, held, at }),
  )
}

function couponFor(person: number, { basket, coupon: id }: ShopOrderRequest) {
  if (!id) return undefined
  const held = heldBy(person).find(held => held.id === id)
  if (!held || held.coupon.shop !== basket.shop || couponStateOf(held) !== 'good') refuse('优惠券不可用')
  if (goodsSum(basket) < held.coupon.from) refuse(`满 ${held.coupon.from} 元才能使用这张优惠券`)
  return held
}

interface Terms {
  deliveryMethod: DeliveryMethod
  address: Address
  note?: string
  held?: HeldCoupon
  at?: Date
}

function addPurchase(
  person: number,
  basket: Basket,
  { deliveryMethod, address, note = '', held, at = new Date() }: Terms,
) {
  const { goods, freight, sum } = costOf(basket, deliveryMethod, held)
  splitPayment(basket, goods)
  const title = basket.lines.map(({ goods }) => goods.title).join('、')
  const order = placeOrder({ person, title, yuan: sum, minutes: WAIT_DAYS.cancel * 1440, created: at })
  const purchase: Purchase = {
    ...basket,
    order,
    deliveryMethod,
    address: { ...address },
    freight,
    coupon: held,
    note,
  }
  if (held) held.spentOn = order
  purchases.push(purchase)
  if (order.state === 'paid') basket.lines.forEach(line => sell(line))
  return purchase
}

/** Splits what was paid among the goods, so that each of them can be refunded alone. */
function splitPayment(basket: Basket, paid: number) {
  const before = goodsSum(basket)
  basket.lines.forEach(line => (line.paid = cents((line.price * line.number * paid) / before)))
  const last = basket.lines.at(-1)!
  last.paid = cents(last.paid + paid - basket.lines.reduce((sum, line) => sum + line.paid, 0))
}

const sell = ({ goods, sku, number }: Line) => {
  sku.stock -= number
  goods.sold += number
}

/** Returns the text with which a payment app pays several orders at once. */
export function payTextOf(bought: Purchase[]) {
  if (bought.some(({ order }) => stateOf(order) !== 'unpaid')) refuse('订单已支付或已关闭')
  const gone = bought.flatMap(({ lines }) => lines).find(({ sku, number }) => sku.stock < number)
  if (gone) refuse(`${gone.goods.title}已售罄`)
  const sum = bought.reduce((sum, { order }) => sum + order.yuan, 0)
  return orderText(bought.map(({ order }) => order.title).join('、'), cents(sum), () =>
    bought.forEach(b => markPurchasePaid(b)),
  )
}

/**
 * Marks a purchase as paid, and takes its goods out of the stock. If they are sold out by now, the money is refunded.
 */
export function markPurchasePaid({ order, lines }: Purchase, at?: Date) {
  if (stateOf(order) === 'paid') return
  const isLate = lines.some(({ sku, number }) => sku.stock < number)
  markOrderPaid(order, at)
  if (stateOf(order) !== 'paid') return
  if (isLate) refundOrder(order)
  else lines.forEach(sell)
}

export const cancelPurchase = ({ order }: Purchase) => cancelOrder(order)

/** Puts returned goods back into the shop's stock. */
export function restock({ sku, goods, number }: Line) {
  sku.stock += number
  goods.sold -= number
}

function send(purchase: Purchase, courier: Courier, sent: Date): Parcel {
  if (purchase.deliveryMethod === 'counter') return (purchase.parcel = { sent, stops: [] })
  const number = `${courier}${String(7_310_048_000 + purchase.order.id * 37)}`
  const from = `${purchase.shop.place.city}${purchase.shop.place.district}`
  const stops = [{ time: sent, state: '揽收', text: `${from}营业点已揽收` }]
  return (purchase.parcel = { courier, number, sent, stops })
}

const startedAt = new Date()

/** Sends an order two minutes after it was paid. Orders paid before the server's start stay unsent, as samples. */
function sendPacked(purchase: Purchase) {
  const { paid } = purchase.order
  if (!paid || paid < startedAt || purchaseStateOf(purchase) !== 'paid') return
  const packed = minutesAfter(paid, 2)
  if (packed <= new Date()) send(purchase, 'YT', packed)
}

export function markPurchaseReceived(purchase: Purchase, at = new Date()) {
  if (!['paid', 'sent'].includes(purchaseStateOf(purchase))) refuse('订单当前不能确认收货')
  purchase.received = at
}

export function changePurchaseAddress(purchase: Purchase, address: Address) {
  if (!['unpaid', 'paid'].includes(purchaseStateOf(purchase))) refuse('订单已发货，不能修改地址')
  purchase.address = { ...address }
}

export function hidePurchase(purchase: Purchase) {
  if (purchaseStateOf(purchase) !== 'closed') refuse('只能删除已关闭的订单')
  purchase.isHidden = true
}

// Sample purchases.
const { qing, zhe } = sampleUsers

function addSamplePurchase(
  person: number,
  days: number,
  wanted: [goods: number, sku: number, number?: number][],
  more: Omit<Terms, 'address'>,
) {
  const at = inDays(days, '20:16')
  const [basket] = basketsOf(wanted.map(([goods, sku, number]) => ({ goods, sku: goods * 100 + sku, number })))
  const purchase = addPurchase(person, basket!, { address: addressesOf(person)[0]!, ...more, at })
  markPurchasePaid(purchase, minutesAfter(at, 2))
  return purchase
}

/** A purchase whose parcel is on its way, and arrives today. */
const underway = addSamplePurchase(
  qing.id,
  -2,
  [
    [1, 4],
    [6, 2, 2],
  ],
  { deliveryMethod: 'courier', note: '放门口鞋柜上就行' },
)
send(underway, 'SF', inDays(-1, '9:20')).stops.push(
  { time: inDays(-1, '15:42'), state: '在途', text: '快件已到达 Quenlo 转运中心' },
  {
    time: inDays(0, '0:05'),
    state: '派件',
    text: `快件已到达鹭洲区营业点，今天派送，电话 ${samplePhoneNumber(88_603_110)}`,
  },
)

/** A purchase that has arrived, but isn't reviewed yet. */
const worn = addSamplePurchase(
  qing.id,
  -9,
  [
    [4, 2],
    [7, 1],
  ],
  { deliveryMethod: 'courier' },
)
send(worn, 'JD', inDays(-8, '10:12')).stops.push({
  time: inDays(-7, '11:30'),
  state: '签收',
  text: '已签收，签收人：本人',
})
worn.received = inDays(-7, '11:32')

/** Goods in the wrong colour, which the buyer sends back. */
export const unwantedPurchase = addSamplePurchase(qing.id, -6, [[17, 1]], { deliveryMethod: 'courier' })
send(unwantedPurchase, 'YT', inDays(-5, '16:03')).stops.push({
  time: inDays(-3, '18:20'),
  state: '签收',
  text: '已放入望潮里快递柜',
})
unwantedPurchase.received = inDays(-3, '19:00')

/** A purchase that the buyer fetches at the shop. */
addSamplePurchase(qing.id, -1, [[9, 1]], { deliveryMethod: 'counter' })

const old = addSamplePurchase(qing.id, -40, [[8, 1]], { deliveryMethod: 'courier' })
send(old, 'SF', inDays(-39, '9:00')).stops.push({
  time: inDays(-38, '9:40'),
  state: '签收',
  text: '已签收，签收人：本人',
})
Object.assign(old, { received: inDays(-38, '9:41'), reviewed: inDays(-37, '21:00') })

addSamplePurchase(zhe.id, -1, [[2, 5]], { deliveryMethod: 'courier' })
