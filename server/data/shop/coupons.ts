import { refuse } from '../../refusal'
import { dayOf, inDays, momentOf } from '../dates'
import { recordsOfPeople } from '../records'
import { sampleUsers } from '../people/people'
import { isHeld, type Order } from './orders'
import { shopOf, type Shop } from './shops'

/**
 * What a coupon does to a shop's order: takes money off, lowers the price of the goods to a percentage, or drops the
 * freight.
 */
export type Worth = { off: number } | { percent: number } | { freight: 'free' }

export interface Coupon {
  id: number
  shop: Shop
  name: string
  worth: Worth
  /** The coupon can be used only if the goods cost at least this much together, in yuan. */
  from: number
  /** How many of these coupons exist; undefined if there is no limit. */
  issued?: number
  perPerson?: number
  /**
   * When the coupon is valid: from one day to another, or for some days after the person has received it. With 0 days,
   * it never expires.
   */
  holds: { from: string; until: string } | { days: number }
  isForMembers?: boolean
}

/** A coupon that a person has received. */
export interface HeldCoupon {
  id: number
  coupon: Coupon
  person: number
  received: Date
  /** The order that the coupon was used for. If that order is cancelled or refunded, the coupon can be used again. */
  spentOn?: Order
}

const dayFromToday = (days: number) => dayOf(inDays(days))

export const coupons: Coupon[] = [
  {
    id: 1,
    shop: shopOf(1),
    name: '冬跑装备券',
    worth: { off: 40 },
    from: 299,
    perPerson: 1,
    holds: { from: dayFromToday(-3), until: dayFromToday(12) },
  },
  { id: 2, shop: shopOf(1), name: '全店九折', worth: { percent: 90 }, from: 400, issued: 100, holds: { days: 7 } },
  { id: 3, shop: shopOf(2), name: '上山包邮', worth: { freight: 'free' }, from: 49, holds: { days: 0 } },
  { id: 4, shop: shopOf(2), name: '徒步立减', worth: { off: 20 }, from: 199, perPerson: 2, holds: { days: 30 } },
  { id: 5, shop: shopOf(3), name: '球场包邮', worth: { freight: 'free' }, from: 99, issued: 50, holds: { days: 0 } },
  { id: 6, shop: shopOf(3), name: '周末打球券', worth: { off: 10 }, from: 100, holds: { days: 3 } },
  { id: 7, shop: shopOf(1), name: '小件八五折', worth: { percent: 85 }, from: 59, issued: 200, holds: { days: 15 } },
  { id: 8, shop: shopOf(1), name: '会员专享', worth: { off: 15 }, from: 99, isForMembers: true, holds: { days: 90 } },
]

const heldCoupons = recordsOfPeople<HeldCoupon>({ outliveAccount: true })

/** Ids of received coupons begin here, so that they differ from those of the coupons on offer. */
let lastHeldId = 9000

export const heldBy = (person: number) => heldCoupons.filter(held => held.person === person)

export const leftOf = (coupon: Coupon) =>
  (coupon.issued ?? Infinity) - heldCoupons.filter(held => held.coupon === coupon).length

const hasEnded = ({ holds }: Coupon) => 'until' in holds && momentOf(holds.until).getTime() + 86_400_000 <= Date.now()

/** Returns why a person can't get a coupon, or undefined if they can. */
function whyNot(coupon: Coupon, person?: number) {
  const mine = heldCoupons.filter(held => held.person === person && held.coupon === coupon)
  if (coupon.perPerson && mine.length >= coupon.perPerson) return `每人仅限领取 ${coupon.perPerson} 张`
  if (hasEnded(coupon)) return '优惠券已过期'
  return leftOf(coupon) > 0 ? undefined : '优惠券已领完'
}

/** The coupons that a person, or a guest, can still get. */
export const offeredTo = (person?: number) => coupons.filter(coupon => !whyNot(coupon, person))

const isOver = ({ coupon, received }: HeldCoupon) => {
  const { holds } = coupon
  return 'days' in holds
    ? holds.days > 0 && received.getTime() + holds.days * 86_400_000 <= Date.now()
    : hasEnded(coupon)
}

export const couponStateOf = (held: HeldCoupon) =>
  held.spentOn && isHeld(held.spentOn) ? 'used' : isOver(held) ? 'over' : 'good'

/** The coupons that a person can use now. */
export const usableBy = (person?: number) =>
  heldCoupons.filter(held => held.person === person && couponStateOf(held) === 'good')

export function receiveCoupon(person: number, id: number, received = new Date()) {
  const coupon = coupons.find(coupon => coupon.id === id) ?? refuse('优惠券不存在')
  const reason = whyNot(coupon, person)
  if (reason) refuse(reason)
  const held: HeldCoupon = { id: ++lastHeldId, coupon, person, received }
  heldCoupons.push(held)
  return held
}

/** What goods and freight cost with a coupon. If it is worth more than both, one cent remains to be paid. */
export function costWithCoupon({ worth }: Coupon, goods: number, freight: number) {
  if ('freight' in worth) return { goods, freight: 0 }
  const left = 'off' in worth ? goods - worth.off : (goods * worth.percent) / 100
  return { goods: left + freight < 0 ? 0.01 - freight : left, freight }
}

const { qing, zhe } = sampleUsers
receiveCoupon(qing.id, 1, inDays(-2, '20:14'))
receiveCoupon(qing.id, 4, inDays(-5, '12:31'))
receiveCoupon(qing.id, 6, inDays(-9, '9:05'))
receiveCoupon(zhe.id, 1, inDays(-1, '8:40'))
