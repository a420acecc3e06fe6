import { expect, it } from 'vitest'
import { startOfferRefresh, costWithCoupon, type Coupon } from './coupon'

const coupon = (type: string, price: number | string, discount: number | string = 0, usertype = '') => ({
  type,
  price,
  discount,
  usertype,
})

it.each([
  ['no coupon', undefined, 107.1, 8],
  ['a coupon for 20 yuan off', coupon('reduction', '20.00'), 87.1, 8],
  ['a coupon for more than the price', coupon('reduction', 200), 0.01, 8],
  ['a coupon for exactly the price', coupon('reduction', 107.1), 0, 8],
  ['a discount written as 9 (tenths of the price)', coupon('discount', 0, 9), 97.19, 8],
  ['a discount written as 90 (hundredths)', coupon('discount', 0, '90'), 97.19, 8],
  ['a discount written as 0.9 (part of the price)', coupon('discount', 0, 0.9), 97.19, 8],
  ['a discount that leaves a tenth to pay', coupon('discount', 0, 1), 17.91, 8],
  ['a discount that ends in half a cent', coupon('discount', 0, 85), 92.24, 8],
  ['a discount that binary numbers can’t represent exactly', coupon('discount', 0, '8.8'), 95.21, 8],
  ['a coupon for free shipping', coupon('shipping', 0), 99.1, 0],
  ['a members’ coupon that takes money off', coupon('vip', 10, 0, 'reduction'), 97.1, 8],
])('calculates the price with %s', (_, given, sum, freight) => {
  expect(costWithCoupon(given, '99.10', '8.00')).toEqual({ sum, freight })
})

it('still marks a coupon as received if the user received it during a refresh', () => {
  const offer = (id: number, state = false) => ({ id, state }) as Coupon
  const shown = [offer(1), offer(2), offer(3, true)]
  const renew = startOfferRefresh(shown)
  shown[0].state = true
  // A coupon that the user holds may have the same id as an offer.
  const now = renew([offer(2, true), offer(1), offer(2), offer(3), offer(4)])
  expect(now.map(({ state }) => state)).toEqual([true, true, false, false, false])
  shown[1].state = true
  expect(now.map(({ state }) => state)).toEqual([true, true, true, false, false])
})
