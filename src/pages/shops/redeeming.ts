import type { DeliveryAddress } from '@/core/shop/addresses'
import { shop } from '@/core/api/shop'
import { isSameText } from '@/core/api/look-up'
import { paymentFor } from '@/core/orders/payments'
import { blankIfRefused, parseRecord } from '@/core/api/records'
import { fetchPhoneClockLeadMs } from '@/core/api/phone-clock'
import { orderNumberIn, useOrderOnce } from '@/ui/orders/order-once'
import { blankPointsOrder, POINTS_ORDER_STATUS, stateAt } from '../user/order/points-orders'
import type { RewardDetail } from './rewards'

const fetchOrder = async (id: string) => parseRecord(await shop.redemption({ id }), blankPointsOrder)

/**
 * Returns the id of an unpaid order for the same goods at the price that the page shows. An order that was just paid
 * doesn't count, even if the servers don't know that yet: the user wants a second one.
 */
async function findUnpaid(goodsId: number, score: number, money: number) {
  const { data } = await blankIfRefused(shop.redemptions({ status: 0, page: 1 }), { data: [blankPointsOrder] })
  const now = (Date.now() - (await fetchPhoneClockLeadMs())) / 1000
  const made = data.find(
    order =>
      stateAt(order, now) === POINTS_ORDER_STATUS.unpaid &&
      paymentFor(`points:${order.id}`)?.word !== 'paid' &&
      order.order_goods.some(
        line => Number(line.goods_id) === goodsId && Number(line.score) === score && Number(line.money) === money,
      ),
  )
  return made && String(made.id)
}

/** Whether the address stored in an order equals the user's address, which may have been edited since. */
const isSameAddress = (one: Partial<DeliveryAddress>, other: DeliveryAddress) =>
  (['name', 'mobile', 'province', 'city', 'district', 'address'] as const).every(field =>
    isSameText(one[field], other[field]),
  )

/**
 * Orders goods for points. If the payment fails, the next try pays the same order: one that costs only points can't be
 * paid on any other page.
 */
export function useRedeeming(goodsId: number) {
  const order = useOrderOnce((address_id: number, score: number, money: number) => ({
    where: '积分订单',
    by: [goodsId, score, money],
    create: async () => orderNumberIn(await shop.redeem({ id: goodsId, number: 1, address_id })),
    find: findUnpaid,
    waits: true,
    nameOf: id => `points:${id}`,
  }))

  return async (to: DeliveryAddress, { scoreprice, money }: Pick<RewardDetail, 'scoreprice' | 'money'>) => {
    const address_id = Number(to.id)
    const { orderid: order_id, isDone } = await order(address_id, Number(scoreprice), Number(money))
    if (!order_id) return undefined
    // The price comes from the order, as the page may show an outdated one.
    const { order_id: order_no, order_goods, address_info } = await fetchOrder(order_id)
    if (!isDone && !isSameAddress(address_info, to)) await shop.moveRedemption({ order_id, address_id })
    const { score: branch, money: price } = order_goods[0]
    return { order_id, order_no, branch, price, isDone }
  }
}
