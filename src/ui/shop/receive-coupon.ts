import { shop } from '@/core/api/shop'
import { newest, blankIfRefused } from '@/core/api/records'
import { statistics } from '@/core/shop/statistics'
import { busy, toast } from '@/platform/dialogs'
import { createdRecord, useCreation } from '@/ui/actions/creation'
import type { Coupon } from './coupon'

/**
 * The id under which the user holds the coupon; 0 if the servers haven't said it. The coupon's own `id` stays, as lists
 * use it as a key.
 */
export const heldIdOf = ({ id, heldId }: Coupon) => heldId ?? id

type Offer = Pick<Coupon, 'id' | 'shop_id' | 'name'>
interface Held {
  id?: number
  msg?: string
}

async function findHeld(shop_id: number, name: string): Promise<Held | undefined> {
  const { data } = await blankIfRefused(shop.myCoupons({ state: 1, page: 1 }), { data: [] as Coupon[] })
  return newest(data, held => held.shop_id === shop_id && held.name === name)
}

/** Returns a function that gets an offered coupon for the user, and returns whether they hold it now. */
export function useReceiveCoupon() {
  const receive = useCreation(({ id, shop_id, name }: Offer) => ({
    where: '我的卡券',
    name: 'coupon',
    many: true,
    by: [shop_id, name],
    create: async () => (await createdRecord(shop.receiveCoupon<Held | null>({ id }))) ?? ({} as Held),
    find: findHeld,
  }))
  return async (coupon: Coupon) => {
    const held = await receive(coupon).finally(busy('领取中'))
    if (!held) return false
    Object.assign(coupon, { heldId: held.id ?? 0, state: true })
    statistics.add('dynamic', { coupon: 1 })
    toast(held.msg || '领取成功')
    return true
  }
}
