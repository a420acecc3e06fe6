import { shop } from '@/core/api/shop'
import type { Paged } from '@/core/api/client'
import { useDraft } from '@/platform/pages'
import { useOrderOnce, type OrderStage } from '@/ui/orders/order-once'
import type { PointsOrder } from '../user/order/points-orders'

const stageOf = (status: number): OrderStage => (status === 0 ? 'unpaid' : status > 0 ? 'done' : 'over')

/** Orders something for points, once: whoever comes back from a payment that failed pays the same order. */
export function useRedeeming(goodsId: number) {
  const sent = useDraft({ to: 0 }, 'sent')
  const detail = (id: string) => shop.redemption<PointsOrder>({ id })

  const order = useOrderOnce({
    where: '积分订单',
    async create(id: number) {
      const { orderid } = await shop.redeem<{ orderid: number }>({ id, number: 1, address_id: sent.to })
      return String(orderid)
    },
    async find(id: number) {
      const { data } = await shop.redemptions<Paged<PointsOrder>>({ status: 0, page: 1 })
      const made = data.find(({ order_goods: [line] }) => Number(line?.goods_id) === id)
      return made && String(made.id)
    },
    stageOf: async id => stageOf(Number((await detail(id)).status)),
  })

  return async (addressId: number) => {
    const before = sent.to
    sent.to = addressId
    const { orderid, isDone } = await order(goodsId)
    if (!orderid) return undefined
    if (!isDone && before && before !== addressId)
      await shop.moveRedemption({ order_id: orderid, address_id: addressId })
    // What the order says is what is paid.
    const { order_id: order_no, order_goods } = await detail(orderid)
    const { score: branch, money: price } = order_goods[0]
    return { order_id: orderid, order_no, branch, price, isDone }
  }
}
