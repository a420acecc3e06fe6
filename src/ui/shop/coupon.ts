import { bcadd, bcmul, bcsub, roundToCent, type Decimal } from '@/core/decimal'

/** A coupon of a shop, offered or held. */
export interface Coupon {
  id: number
  /** What it is called once it was received. */
  heldId?: number
  /** "vip" acts as its `usertype`. */
  type: string
  usertype?: string
  type_text: string
  name: string
  /** Money off. */
  price: Decimal
  /** What is left to pay: 9, 90 and 0.9 are the same. */
  discount: Decimal
  /** Goods must cost that much. */
  limit: Decimal
  /** How many were issued, "-1" for any number. */
  grant: Decimal
  surplus?: Decimal | null
  /** How many one may have, 0 for any number. */
  drawlimit: Decimal
  pretype: 'fixed' | 'appoint'
  validity: Decimal
  startdate: string
  enddate: string
  /** Received, in seconds. */
  createtime?: number
  /** Of an offer: the user holds it. Of one's own: 1 to be used, 2 used, 3 run out. */
  state: boolean | number | string
  shop_id: number
  shop?: { shopname: string } | null
}

/** An offer that the user has taken. */
export const isHeld = ({ state }: Pick<Coupon, 'state'>) => !!Number(state)

/**
 * Begins to ask anew for offers, and answers how to take in what comes: it may not know yet what somebody has taken
 * meanwhile, or is taking.
 */
export function renewalOf(shown: readonly Coupon[] = []) {
  const open = shown.filter(offer => !isHeld(offer))
  return (found: readonly Coupon[]) =>
    found.map(coupon => {
      // One that is held may have the number of another offer.
      const known = isHeld(coupon) ? undefined : open.find(({ id }) => id === coupon.id)
      if (!known) return coupon
      return isHeld(known) ? known : Object.assign(known, coupon)
    })
}

type Worth = Pick<Coupon, 'type' | 'usertype' | 'price' | 'discount'>

export const kindOf = ({ type, usertype }: Worth) => (type === 'vip' ? (usertype ?? '') : type)

/** The part of the price that is left, of 1. */
export function rateOf({ discount }: Pick<Coupon, 'discount'>) {
  const value = Number(discount)
  return value > 10 ? value / 100 : value >= 1 ? value / 10 : value
}

/** As people say it: 9折, 8.5折. */
export const foldOf = (coupon: Pick<Coupon, 'discount'>) => String(Number((rateOf(coupon) * 10).toFixed(2)))

/** What a shop's order costs with a coupon, and what of that is for the parcel. */
export function withCoupon(coupon: Worth | undefined, goods: Decimal, freight: Decimal) {
  const full = { sum: bcadd(goods, freight), freight: Number(freight) }
  switch (coupon && kindOf(coupon)) {
    case 'reduction': {
      const sum = bcsub(full.sum, coupon!.price)
      return { ...full, sum: sum < 0 ? 0.01 : sum }
    }
    case 'discount':
      return { ...full, sum: roundToCent(bcadd(bcmul(goods, rateOf(coupon!)), freight)) }
    case 'shipping':
      return { sum: Number(goods), freight: 0 }
    default:
      return full
  }
}

/** What it asks for and gives: 满299减40. */
export function termsOf(coupon: Coupon) {
  const limit = `满${Number(coupon.limit)}`
  const kind = kindOf(coupon)
  if (kind === 'shipping') return `${limit}元包邮`
  return kind === 'discount' ? `${limit}打${foldOf(coupon)}折` : `${limit}减${Number(coupon.price)}`
}

/** What there is to know of an offer, a line each. */
export function linesOf({ grant, surplus, drawlimit, pretype, startdate, enddate, validity }: Coupon) {
  const days = Number(validity)
  return [
    ...(Number(grant) === -1 || surplus == null ? [] : [`目前仅剩余 ${surplus} 张`]),
    ...(Number(drawlimit) ? [`每人仅限领取 ${drawlimit} 张`] : []),
    ...(pretype === 'fixed' ? [startdate && `生效 ${startdate}`, enddate && `结束 ${enddate}`].filter(Boolean) : []),
    ...(pretype === 'appoint' ? [days ? `领取后 ${days} 天有效` : '未使用前 永久 有效'] : []),
  ]
}
