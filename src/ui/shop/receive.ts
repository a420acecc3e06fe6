import { shop } from '@/core/api/shop'
import { statistics } from '@/core/shop/statistics'
import { toast } from '@/platform/dialogs'
import { useCreation } from '@/ui/actions/creation'
import type { Coupon } from './coupon'

/** The number under which the user holds it. Its own stays, for lists tell their rows apart by it. */
export const heldIdOf = ({ id, heldId }: Coupon) => heldId ?? id

/** Gets an offered coupon for the user. */
export function useReceiving() {
  const receive = useCreation(
    {
      where: '我的卡券',
      many: true,
      create: (id: number) => shop.receiveCoupon<{ id: number; msg?: string } | null>({ id }),
    },
    'coupon',
  )
  return async (coupon: Coupon) => {
    const held = await receive(coupon.id)
    if (!held) return
    Object.assign(coupon, { heldId: held.id, state: true })
    statistics.add('dynamic', { coupon: 1 })
    toast(held.msg || '领取成功')
  }
}
