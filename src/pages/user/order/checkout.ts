import { shop } from '@/core/api/shop'
import { bcadd, type Decimal } from '@/core/values/decimal'
import type { DeliveryAddress } from '@/core/shop/addresses'
import { newest, parseRecord } from '@/core/api/records'
import type { DeliveryMethod, OrderFields, Sku } from '@/core/shop/cart'
import { costWithCoupon, type Coupon } from '@/ui/shop/coupon'
import { heldIdOf } from '@/ui/shop/receive-coupon'

interface Product {
  id: number
  title: string
  image: string
  sku: Sku
  number: number
  freight_id?: number
  shop_category_id?: number | string
  /** The delivery methods that are offered, such as "1,2". */
  delivery_method?: string
}

/** What is ordered from one shop. */
export interface PricedShopOrder {
  shop_id: number
  shop_name: string
  products: Product[]
  freight: { name: string }
  /** Freight before any coupon. */
  freight_price_bak: Decimal
  order_price: Decimal
  number: number
}

const blankShopOrder: PricedShopOrder = {
  ...{ shop_id: 0, shop_name: '', freight: { name: '' }, freight_price_bak: 0, order_price: 0, number: 0 },
  products: [{ id: 0, title: '', image: '', number: 0, sku: { price: 0, difference: [''] } }],
}

/** The servers' reply to a request for prices, with blank values. */
export const blankPricing = {
  orderData: { lists: [blankShopOrder] },
  ...{ shopAddr: '', avatar: '', lat: '' as Decimal, lng: '' as Decimal },
  addressData: undefined as DeliveryAddress | undefined,
}

/** What has to be paid for an order. */
export interface UnpaidOrder {
  order_id: number
  order_no: string
  price: Decimal
}

/** By shop id: the chosen coupon. */
export type ChosenCoupons = Partial<Record<number, Coupon>>

export const isOffered = (way: DeliveryMethod, orders: readonly PricedShopOrder[]) =>
  orders.every(({ products }) =>
    products.every(({ delivery_method }) =>
      String(delivery_method || 1)
        .split(',')
        .includes(String(way)),
    ),
  )

/** The delivery method of all goods; undefined if they have different ones. */
export function commonDelivery(goods: readonly OrderFields[]) {
  const ways = new Set(goods.map(({ delivery_method }) => Number(delivery_method || 1)))
  return ways.size === 1 ? ([...ways][0] as DeliveryMethod) : undefined
}

/**
 * Computes the sum for each shop and in total. Picked-up goods cost no freight, and coupons that save nothing aren't
 * used.
 */
export function sumUp(orders: readonly PricedShopOrder[], isPickUp: boolean, chosen: ChosenCoupons) {
  const coupons: ChosenCoupons = {}
  const sums = orders.map(({ shop_id, order_price, freight_price_bak }) => {
    const freight = isPickUp ? 0 : freight_price_bak
    const [full, less] = [undefined, chosen[shop_id]].map(coupon => costWithCoupon(coupon, order_price, freight))
    if (less.sum >= full.sum) return full
    coupons[shop_id] = chosen[shop_id]
    return less
  })
  return { sums, coupons, total: sums.reduce((total, { sum }) => bcadd(total, sum), 0) }
}

/** The order in the form that the servers expect. It has no prices, as the servers compute these themselves. */
export const toOrderRequest = (
  orders: readonly PricedShopOrder[],
  notes: Partial<Record<number, string>>,
  coupons: ChosenCoupons,
) =>
  orders.map(({ shop_id, products }) => {
    const coupon = coupons[shop_id]
    return {
      shop_id,
      remarks: notes[shop_id] ?? '',
      products: products.map(({ id, number, sku, freight_id }) => ({
        goods_id: id,
        number,
        sku_id: sku.id,
        freight_id,
      })),
      coupon_id: coupon ? heldIdOf(coupon) : 0,
    }
  })
export type WantedOrder = ReturnType<typeof toOrderRequest>

interface Unpaid {
  id: number
  order_no: string
  shop_id: number
  goods: { goods_id: number; number: number }[]
  pay: { price: Decimal }
}
const blankUnpaid: Unpaid = {
  ...{ id: 0, order_no: '', shop_id: 0, pay: { price: 0 } },
  goods: [{ goods_id: 0, number: 0 }],
}
const goodsText = (goods: readonly { goods_id: number; number: number }[]) =>
  goods
    .map(({ goods_id, number }) => `${goods_id}×${number}`)
    .sort()
    .join()

/** Finds the newest unpaid order for exactly these goods at each shop; undefined if any shop has none. */
export async function findPlacedOrders(wanted: WantedOrder): Promise<UnpaidOrder[] | undefined> {
  const { data } = parseRecord(await shop.orders({ state: 1, page: 1 }), { data: [blankUnpaid] })
  const made = wanted.map(({ shop_id, products }) =>
    newest(data, order => order.shop_id === shop_id && goodsText(order.goods) === goodsText(products)),
  )
  const all = made.filter(order => order !== undefined)
  if (!all.length || all.length < made.length) return undefined
  return all.map(({ id, order_no, pay }) => ({ order_id: id, order_no, price: pay.price }))
}
