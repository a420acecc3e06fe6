import { shop } from '@/core/api/shop'
import type { Paged } from '@/core/api/client'
import { lookUp } from '@/core/look-up'
import { askStage } from '@/core/order-stages'
import { take } from '@/core/records'
import { askAhead } from '@/core/server-clock'
import { useDraft } from '@/platform/pages'
import { numberIn, useOrderOnce } from '@/ui/orders/order-once'
import { blankPointsOrder, stateAt, type PointsOrder } from '../user/order/points-orders'
import type { RewardDetail } from './rewards'

const fetchOrder = async (id: string) => take(await shop.redemption({ id }), blankPointsOrder)

/** One at another price than the page shows waits in the list of orders, and one whose time is over for nothing. */
async function findUnpaid(goodsId: number, score: number, money: number) {
  const { data } = await shop.redemptions<Paged<PointsOrder>>({ status: 0, page: 1 })
  const now = (Date.now() - (await askAhead())) / 1000
  const made = data.find(
    order =>
      stateAt(order, now) === 0 &&
      order.order_goods.some(
        line => Number(line.goods_id) === goodsId && Number(line.score) === score && Number(line.money) === money,
      ),
  )
  return made && String(made.id)
}

/**
 * Orders something for points, once: whoever comes back from a payment that failed pays the same order. Without money
 * on top no other page can pay it.
 */
export function useRedeeming(goodsId: number) {
  let address_id = 0
  /** Where an order goes that was made here; of an older one nobody knows. */
  const sent = useDraft({ order: '', to: 0 }, 'redeemed')
  const order = useOrderOnce({
    where: '积分订单',
    async create(id: number, _score: number, _money: number) {
      const made = numberIn(await shop.redeem({ id, number: 1, address_id }))
      Object.assign(sent, { order: made, to: address_id })
      return made
    },
    find: findUnpaid,
    stageOf: id => askStage(`points:${id}`),
  })

  return async (addressId: number, { scoreprice, money }: Pick<RewardDetail, 'scoreprice' | 'money'>) => {
    address_id = addressId
    const wanted = [goodsId, Number(scoreprice), Number(money)] as const
    const waiting = (await lookUp(() => findUnpaid(...wanted)))?.found
    const { orderid: order_id, isDone } = waiting ? { orderid: waiting, isDone: false } : await order(...wanted)
    if (!order_id) return undefined
    // What the order says is what is paid.
    const { order_id: order_no, order_goods } = await fetchOrder(order_id)
    const goesThere = sent.order === order_id && sent.to === addressId
    if (!isDone && !goesThere) await shop.moveRedemption({ order_id, address_id })
    Object.assign(sent, { order: order_id, to: addressId })
    const { score: branch, money: price } = order_goods[0]
    return { order_id, order_no, branch, price, isDone }
  }
}
