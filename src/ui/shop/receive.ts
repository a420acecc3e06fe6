import { shop } from '@/core/api/shop'
import { statistics } from '@/core/shop/statistics'
import { toast } from '@/platform/dialogs'
import { once } from '@/ui/actions/guards'
import type { Coupon } from './coupon'

/** The number under which the user holds it. Its own stays, for lists tell their rows apart by it. */
export const heldIdOf = ({ id, heldId }: Coupon) => heldId ?? id

/** Gets an offered coupon for the user. */
export const useReceiving = () =>
  once(async (coupon: Coupon) => {
    const { id, msg } = await shop.receiveCoupon<{ id: number; msg?: string }>({ id: coupon.id })
    Object.assign(coupon, { heldId: id, state: true })
    statistics.add('dynamic', { coupon: 1 })
    toast(msg || '领取成功')
  })
