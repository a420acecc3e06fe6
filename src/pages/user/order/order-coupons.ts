import { reactive, ref } from 'vue'
import { shop } from '@/core/api/shop'
import { inBackground } from '@/core/api/failures'
import { lookUp } from '@/core/api/look-up'
import { listOrEmpty } from '@/core/api/records'
import { isHeld, startOfferRefresh, type Coupon } from '@/ui/shop/coupon'
import { heldIdOf } from '@/ui/shop/receive-coupon'
import type { ChosenCoupons, PricedShopOrder } from './checkout'

const idsOf = (ids: unknown[]) => [...new Set(ids)].join(',')
const keyOf = ({ shop_id, order_price }: PricedShopOrder) => `${shop_id} ${order_price}`

/**
 * The coupons that each shop offers for its part of an order, and the sheet with them. `chosen` holds the user's
 * choice.
 */
export function useOrderCoupons(chosen: ChosenCoupons) {
  const offers = reactive(new Map<string, Coupon[]>())
  const choosing = ref<PricedShopOrder>()
  const isOpen = ref(false)
  const isChosen = (shop_id: number, coupon: Coupon) =>
    !!chosen[shop_id] && heldIdOf(chosen[shop_id]) === heldIdOf(coupon)

  async function renew(order: PricedShopOrder) {
    const { shop_id, products, order_price: price } = order
    const goods_id = idsOf(products.map(({ id }) => id))
    const shop_category_id = idsOf(products.map(({ shop_category_id }) => shop_category_id))
    const takeIn = startOfferRefresh(offers.get(keyOf(order)))
    const found = takeIn(await listOrEmpty(shop.couponsFor<Coupon[]>({ shop_id, goods_id, shop_category_id, price })))
    offers.set(keyOf(order), found)
    return found
  }

  /** Reloads the coupons for an order. If the chosen coupon can't be used any more, deselects it and returns true. */
  async function ask(order: PricedShopOrder) {
    const { shop_id } = order
    const found = await renew(order)
    const isLost = !!chosen[shop_id] && !found.some(coupon => isHeld(coupon) && isChosen(shop_id, coupon))
    if (isLost) chosen[shop_id] = undefined
    return isLost
  }

  return reactive({
    choosing,
    isOpen,
    offersFor: (order?: PricedShopOrder) => order && offers.get(keyOf(order)),
    /** Loads the coupons for those orders that have none loaded yet, in the background. */
    learn(orders: readonly PricedShopOrder[]) {
      for (const order of orders) if (!offers.has(keyOf(order))) void inBackground(() => renew(order))
    },
    async show(order: PricedShopOrder) {
      choosing.value = order
      isOpen.value = true
      try {
        await ask(order)
      } catch (error) {
        // Closes this shop's sheet if no coupons are loaded for it: an empty sheet would look as if the shop had none.
        if (choosing.value?.shop_id === order.shop_id && !offers.has(keyOf(order))) isOpen.value = false
        throw error
      }
    },
    /** Chooses a coupon, or deselects it if it was chosen already. */
    choose(coupon: Coupon) {
      const { shop_id = 0 } = choosing.value ?? {}
      chosen[shop_id] = isChosen(shop_id, coupon) ? undefined : coupon
      isOpen.value = false
    },
    /** Returns whether all chosen coupons can still be used, as far as the servers say. Deselects the others. */
    async check(orders: readonly PricedShopOrder[]) {
      const spending = orders.filter(({ shop_id }) => chosen[shop_id])
      const asked = await Promise.all(spending.map(order => lookUp(() => ask(order))))
      return !asked.some(answer => answer?.found)
    },
  })
}
