import { expect, it } from 'vitest'
import { startOfferRefresh, withCoupon, type Coupon } from './coupon'

const coupon = (type: string, price: number | string, discount: number | string = 0, usertype = '') => ({
  type,
  price,
  discount,
  usertype,
})

it.each([
  ['none', undefined, 107.1, 8],
  ['money off', coupon('reduction', '20.00'), 87.1, 8],
  ['more off than it costs', coupon('reduction', 200), 0.01, 8],
  ['exactly what it costs', coupon('reduction', 107.1), 0, 8],
  ['nine tenths', coupon('discount', 0, 9), 97.19, 8],
  ['the same in hundredths', coupon('discount', 0, '90'), 97.19, 8],
  ['the same as a part of one', coupon('discount', 0, 0.9), 97.19, 8],
  ['a tenth', coupon('discount', 0, 1), 17.91, 8],
  ['half a cent, which counts', coupon('discount', 0, 85), 92.24, 8],
  ['a rate that no binary number meets', coupon('discount', 0, '8.8'), 95.21, 8],
  ['free freight', coupon('shipping', 0), 99.1, 0],
  ['for members, as what it is used for', coupon('vip', 10, 0, 'reduction'), 97.1, 8],
])('a coupon: %s', (_, given, sum, freight) => {
  expect(withCoupon(given, '99.10', '8.00')).toEqual({ sum, freight })
})

it('offers nothing again that was taken, or is being taken, while the offers were asked for anew', () => {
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
