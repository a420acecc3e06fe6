import { bcadd, bcmul, bcsub, roundToCent, type Decimal } from '@/core/values/decimal'

/** A coupon of a shop, offered or held. */
export interface Coupon {
  id: number
  /** Id under which the user holds the coupon. Set when they receive an offered one. */
  heldId?: number
  /** A coupon of type "vip" works like the type that `usertype` names. */
  type: string
  usertype?: string
  type_text: string
  name: string
  /** How much is taken off the price. */
  price: Decimal
  /** The part of the price that is left to pay: 9, 90 and 0.9 all mean 90%. */
  discount: Decimal
  /** The goods must cost at least this much. */
  limit: Decimal
  /** How many of these coupons were issued, "-1" for any number. */
  grant: Decimal
  surplus?: Decimal | null
  /** How many of these coupons each user may have, 0 for any number. */
  drawlimit: Decimal
  pretype: 'fixed' | 'appoint'
  validity: Decimal
  startdate: string
  enddate: string
  /** When the user received the coupon, in seconds. */
  createtime?: number
  /** Of an offer: whether the user holds it. Of a coupon that they hold: 1 unused, 2 used, 3 expired. */
  state: boolean | number | string
  shop_id: number
  shop?: { shopname: string } | null
}

/** Whether the user holds this coupon. */
export const isHeld = ({ state }: Pick<Coupon, 'state'>) => !!Number(state)

/**
 * Prepares a refresh of the offers: call this before the request, and the returned function with the coupons from the
 * reply. Coupons that the user receives in the meantime stay marked as held, even if the reply doesn't know of them
 * yet.
 */
export function startOfferRefresh(shown: readonly Coupon[] = []) {
  const open = shown.filter(offer => !isHeld(offer))
  return (found: readonly Coupon[]) =>
    found.map(coupon => {
      // A coupon that the user holds may have the same id as another offer.
      const known = isHeld(coupon) ? undefined : open.find(({ id }) => id === coupon.id)
      if (!known) return coupon
      return isHeld(known) ? known : Object.assign(known, coupon)
    })
}

type Worth = Pick<Coupon, 'type' | 'usertype' | 'price' | 'discount'>

export const kindOf = ({ type, usertype }: Worth) => (type === 'vip' ? (usertype ?? '') : type)

/** The part of the price that is left to pay, from 0 to 1. */
export function payableFraction({ discount }: Pick<Coupon, 'discount'>) {
  const value = Number(discount)
  return value > 10 ? value / 100 : value >= 1 ? value / 10 : value
}

/** The number that people write before 折, such as 8.5. */
export const payableTenths = (coupon: Pick<Coupon, 'discount'>) =>
  String(Number((payableFraction(coupon) * 10).toFixed(2)))

/** What an order costs with a coupon, and how much of that is for shipping. */
export function costWithCoupon(coupon: Worth | undefined, goods: Decimal, freight: Decimal) {
  const full = { sum: bcadd(goods, freight), freight: Number(freight) }
  switch (coupon && kindOf(coupon)) {
    case 'reduction': {
      const sum = bcsub(full.sum, coupon!.price)
      return { ...full, sum: sum < 0 ? 0.01 : sum }
    }
    case 'discount':
      return { ...full, sum: roundToCent(bcadd(bcmul(goods, payableFraction(coupon!)), freight)) }
    case 'shipping':
      return { sum: Number(goods), freight: 0 }
    default:
      return full
  }
}

/** What a coupon requires and gives, such as 满299减40. */
export function termsOf(coupon: Coupon) {
  const limit = `满${Number(coupon.limit)}`
  const kind = kindOf(coupon)
  if (kind === 'shipping') return `${limit}元包邮`
  return kind === 'discount' ? `${limit}打${payableTenths(coupon)}折` : `${limit}减${Number(coupon.price)}`
}

/** The conditions of an offer, one per line. */
export function offerConditions({ grant, surplus, drawlimit, pretype, startdate, enddate, validity }: Coupon) {
  const days = Number(validity)
  return [
    ...(Number(grant) === -1 || surplus == null ? [] : [`目前仅剩余 ${surplus} 张`]),
    ...(Number(drawlimit) ? [`每人仅限领取 ${drawlimit} 张`] : []),
    ...(pretype === 'fixed' ? [startdate && `生效 ${startdate}`, enddate && `结束 ${enddate}`].filter(Boolean) : []),
    ...(pretype === 'appoint' ? [days ? `领取后 ${days} 天有效` : '未使用前 永久 有效'] : []),
  ]
}
