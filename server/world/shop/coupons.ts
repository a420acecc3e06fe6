import { refuse } from '../../refusal'
import { dayOf, inDays, momentOf } from '../dates'
import { residents } from '../people/people'
import { isHeld, type Order } from './orders'
import { shopOf, type Shop } from './shops'

/** What a coupon does to the sum of a shop's order: so much off, so many per cent to pay, or no freight. */
export type Worth = { off: number } | { percent: number } | { freight: 'free' }

export interface Coupon {
  id: number
  shop: Shop
  name: string
  worth: Worth
  /** The goods must cost that much. */
  from: number
  /** How many there are; nothing for any number. */
  issued?: number
  perPerson?: number
  /** Holds on these days, or for so many days once it was received, 0 for ever. */
  holds: { from: string; until: string } | { days: number }
  isForMembers?: boolean
}

/** A coupon in somebody's hands. */
export interface HeldCoupon {
  id: number
  coupon: Coupon
  person: number
  received: Date
  /** What it was spent on. It comes back when that falls through. */
  spentOn?: Order
}

const day = (days: number) => dayOf(inDays(days))

export const coupons: Coupon[] = [
  {
    id: 1,
    shop: shopOf(1),
    name: '冬跑装备券',
    worth: { off: 40 },
    from: 299,
    perPerson: 1,
    holds: { from: day(-3), until: day(12) },
  },
  { id: 2, shop: shopOf(1), name: '全店九折', worth: { percent: 90 }, from: 400, issued: 100, holds: { days: 7 } },
  { id: 3, shop: shopOf(2), name: '上山包邮', worth: { freight: 'free' }, from: 49, holds: { days: 0 } },
  { id: 4, shop: shopOf(2), name: '徒步立减', worth: { off: 20 }, from: 199, perPerson: 2, holds: { days: 30 } },
  { id: 5, shop: shopOf(3), name: '球场包邮', worth: { freight: 'free' }, from: 99, issued: 50, holds: { days: 0 } },
  { id: 6, shop: shopOf(3), name: '周末打球券', worth: { off: 10 }, from: 100, holds: { days: 3 } },
  { id: 7, shop: shopOf(1), name: '小件八五折', worth: { percent: 85 }, from: 59, issued: 200, holds: { days: 15 } },
  { id: 8, shop: shopOf(1), name: '会员专享', worth: { off: 15 }, from: 99, isForMembers: true, holds: { days: 90 } },
]

export const heldCoupons: HeldCoupon[] = []

/** Held ones are counted from here, so that nobody takes one for an offer. */
let lastHeld = 9000

export const heldBy = (person: number) => heldCoupons.filter(held => held.person === person)

export const leftOf = (coupon: Coupon) =>
  (coupon.issued ?? Infinity) - heldCoupons.filter(held => held.coupon === coupon).length

const hasEnded = ({ holds }: Coupon) => 'until' in holds && momentOf(holds.until).getTime() + 86_400_000 <= Date.now()

/** Why somebody can't get a coupon, if so. */
function whyNot(coupon: Coupon, person?: number) {
  const mine = heldCoupons.filter(held => held.person === person && held.coupon === coupon)
  if (coupon.perPerson && mine.length >= coupon.perPerson) return `每人仅限领取 ${coupon.perPerson} 张`
  if (hasEnded(coupon)) return '优惠券已过期'
  return leftOf(coupon) > 0 ? undefined : '优惠券已领完'
}

/** What somebody, or a guest, can still get. */
export const offeredTo = (person?: number) => coupons.filter(coupon => !whyNot(coupon, person))

const isOver = ({ coupon, received }: HeldCoupon) => {
  const { holds } = coupon
  return 'days' in holds
    ? holds.days > 0 && received.getTime() + holds.days * 86_400_000 <= Date.now()
    : hasEnded(coupon)
}

export const couponStateOf = (held: HeldCoupon) =>
  held.spentOn && isHeld(held.spentOn) ? 'used' : isOver(held) ? 'over' : 'good'

/** What somebody can use. */
export const usableBy = (person?: number) =>
  heldCoupons.filter(held => held.person === person && couponStateOf(held) === 'good')

export function receiveCoupon(person: number, id: number, received = new Date()) {
  const coupon = coupons.find(coupon => coupon.id === id) ?? refuse('优惠券不存在')
  const reason = whyNot(coupon, person)
  if (reason) refuse(reason)
  const held: HeldCoupon = { id: ++lastHeld, coupon, person, received }
  heldCoupons.push(held)
  return held
}

/** What somebody has to pay: no coupon makes an order cost less than nothing. */
export function worthOf({ worth }: Coupon, goods: number, freight: number) {
  if ('freight' in worth) return { goods, freight: 0 }
  const left = 'off' in worth ? goods - worth.off : (goods * worth.percent) / 100
  return { goods: left + freight < 0 ? 0.01 - freight : left, freight }
}

const { qing, zhe } = residents
receiveCoupon(qing.id, 1, inDays(-2, '20:14'))
receiveCoupon(qing.id, 4, inDays(-5, '12:31'))
receiveCoupon(qing.id, 6, inDays(-9, '9:05'))
receiveCoupon(zhe.id, 1, inDays(-1, '8:40'))
