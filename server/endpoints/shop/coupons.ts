import { endpoints, paged } from '../../api'
import { unixSeconds } from '../../data/dates'
import {
  coupons,
  couponStateOf,
  heldBy,
  leftOf,
  offeredTo,
  receiveCoupon,
  usableBy,
  type Coupon,
  type HeldCoupon,
} from '../../data/shop/coupons'

const kindOf = ({ worth }: Coupon) => ('off' in worth ? 'reduction' : 'percent' in worth ? 'discount' : 'shipping')
const KINDS = { reduction: '满减券', discount: '折扣券', shipping: '包邮券' }

export const couponRow = (coupon: Coupon) => {
  const { id, shop, name, worth, from, issued, perPerson = 0, holds, isForMembers } = coupon
  return {
    id,
    type: isForMembers ? 'vip' : kindOf(coupon),
    usertype: kindOf(coupon),
    type_text: isForMembers ? '会员券' : KINDS[kindOf(coupon)],
    name,
    price: 'off' in worth ? worth.off.toFixed(2) : '0.00',
    // The number that the app shows before 折: 9 if the user pays 90%, but 85 if they pay 85%.
    discount: 'percent' in worth ? String(worth.percent % 10 ? worth.percent : worth.percent / 10) : '0',
    limit: from.toFixed(2),
    grant: issued ? String(issued) : '-1',
    surplus: issued ? leftOf(coupon) : 0,
    drawlimit: perPerson,
    pretype: 'days' in holds ? 'appoint' : 'fixed',
    validity: 'days' in holds ? holds.days : 0,
    startdate: 'from' in holds ? holds.from : '',
    enddate: 'until' in holds ? holds.until : '',
    state: false as boolean | number,
    createtime: 0,
    shop_id: shop.id,
    shop: { id: shop.id, shopname: shop.name },
  }
}

const STATES = { good: 1, used: 2, over: 3 }
export const heldCouponRow = (held: HeldCoupon) => ({
  ...couponRow(held.coupon),
  id: held.id,
  state: STATES[couponStateOf(held)],
  createtime: unixSeconds(held.received),
})

/** A coupon that users can get. `state` says whether this user already has it. */
export const offerRow = (coupon: Coupon, person: number) => ({
  ...couponRow(coupon),
  state: usableBy(person).some(held => held.coupon === coupon),
})

/**
 * Coupons that apply to goods of a shop at this price: first those that the user has, then others that they could get.
 */
export function couponsFor(person: number | undefined, shop: number, yuan: number) {
  const held = usableBy(person)
  const fits = ({ from, shop: { id } }: Coupon) => id === shop && from <= yuan
  return [
    ...held.filter(({ coupon }) => fits(coupon)).map(held => ({ ...heldCouponRow(held), state: true })),
    ...offeredTo(person)
      .filter(coupon => fits(coupon) && !held.some(held => held.coupon === coupon))
      .map(couponRow),
  ]
}

export default endpoints({
  'GET /api/fenwshop/coupon/getList': ({ user, fields }) => {
    const mayGet = offeredTo(user.id)
    const rows = coupons.map(coupon => offerRow(coupon, user.id))
    return paged(
      rows.filter(({ type, state }, at) => type === fields.type && (state || mayGet.includes(coupons[at]!))),
      fields,
    )
  },
  'GET /api/fenwshop/coupon/getMyList': ({ user, fields }) =>
    paged(
      heldBy(user.id)
        .map(heldCouponRow)
        .filter(({ state }) => state === Number(fields.state))
        .reverse(),
      fields,
    ),
  'POST /api/fenwshop/coupon/query': ({ user, fields }) =>
    couponsFor(user.id, Number(fields.shop_id), Number(fields.price) || 0),
  'POST /api/fenwshop/coupon/receive': ({ user, fields }) => ({
    id: receiveCoupon(user.id, Number(fields.id)).id,
    msg: '领取成功',
  }),
})
