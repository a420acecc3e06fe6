import { shop } from '@/core/api/shop'
import type { Paged } from '@/core/api/client'
import { lookUp } from '@/core/failures'
import { take } from '@/core/records'
import { useDraft } from '@/platform/pages'
import { useOrderOnce, type OrderStage } from '@/ui/orders/order-once'
import { blankPointsOrder, type PointsOrder } from '../user/order/points-orders'

const stageOf = (status: number): OrderStage => (status === 0 ? 'unpaid' : status > 0 ? 'done' : 'over')

const fetchOrder = async (id: string) => take(await shop.redemption({ id }), blankPointsOrder)

async function findUnpaid(goodsId: number) {
  const { data } = await shop.redemptions<Paged<PointsOrder>>({ status: 0, page: 1 })
  const made = data.find(({ order_goods: [line] }) => Number(line?.goods_id) === goodsId)
  return made && String(made.id)
}

/**
 * Orders something for points, once: whoever comes back from a payment that failed pays the same order. Without money
 * on top no other page can pay it.
 */
export function useRedeeming(goodsId: number) {
  let address_id = 0
  /** Where the order goes that was made here; of an older one nobody knows. */
  const sent = useDraft({ to: 0 }, 'redeemed')
  const order = useOrderOnce({
    where: '积分订单',
    async create(id: number) {
      const waiting = await lookUp(() => findUnpaid(id))
      sent.to = waiting?.found ? 0 : address_id
      if (waiting?.found) return waiting.found
      const { orderid } = await shop.redeem<{ orderid: number }>({ id, number: 1, address_id })
      return String(orderid)
    },
    find: findUnpaid,
    stageOf: async id => stageOf(Number((await fetchOrder(id)).status)),
  })

  return async (addressId: number) => {
    address_id = addressId
    const { orderid: order_id, isDone } = await order(goodsId)
    if (!order_id) return undefined
    // What the order says is what is paid.
    const { order_id: order_no, order_goods } = await fetchOrder(order_id)
    if (!isDone && sent.to !== addressId) await shop.moveRedemption({ order_id, address_id })
    sent.to = addressId
    const { score: branch, money: price } = order_goods[0]
    return { order_id, order_no, branch, price, isDone }
  }
}
