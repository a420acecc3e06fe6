import { expect, it } from 'vitest'
import type { Coupon } from '@/ui/shop/coupon'
import { isOffered, sumUp, commonDelivery, toOrderRequest, type PricedShopOrder } from './checkout'

const order = (shop_id: number, order_price: string, freight_price_bak: string, ...ways: string[]) =>
  ({
    shop_id,
    order_price,
    freight_price_bak,
    products: ways.map(delivery_method => ({ delivery_method })),
  }) as PricedShopOrder

it('computes the total of an order from several shops to the cent', () => {
  const orders = [order(1, '59.70', '8.00'), order(2, '19.90', '12.00')]
  const coupons = { 2: { type: 'shipping' } as Coupon }
  expect(sumUp(orders, false, coupons).total).toBe(87.6)
  expect(sumUp(orders, true, {}).total).toBe(79.6)
  // Each shop's sum is rounded by itself.
  const eighth = { type: 'discount', discount: 85 } as Coupon
  expect(sumUp([order(1, '88.90', '0'), order(2, '88.90', '0')], false, { 1: eighth, 2: eighth }).total).toBe(151.14)
})

it("uses a coupon that was just received, but doesn't use it up if it saves nothing", () => {
  const coupons = { 1: { id: 7, heldId: 93, type: 'shipping' } as Coupon }
  const spent = (isPickUp: boolean, freight: string) => {
    const orders = [order(1, '59.70', freight)]
    return toOrderRequest(orders, {}, sumUp(orders, isPickUp, coupons).coupons)[0].coupon_id
  }
  expect([spent(false, '8.00'), spent(true, '8.00'), spent(false, '0.00')]).toEqual([93, 0, 0])
})

it.each([
  ['1,2', '2', [false, true]],
  ['1,2', '1,2', [true, true]],
  ['1', '1', [true, false]],
  ['', '1,2', [true, false]],
])('offers only delivery methods that all goods allow: "%s" and "%s"', (one, other, [sent, fetched]) => {
  const orders = [order(1, '1', '0', one), order(2, '1', '0', other)]
  expect([isOffered(1, orders), isOffered(2, orders)]).toEqual([sent, fetched])
})

it('finds the delivery method that all goods have in common, if there is one', () => {
  const goods = (delivery_method?: 1 | 2) => ({ goods_id: 1, number: 1, delivery_method })
  expect([
    commonDelivery([goods(), goods(1)]),
    commonDelivery([goods(2)]),
    commonDelivery([goods(1), goods(2)]),
  ]).toEqual([1, 2, undefined])
})
