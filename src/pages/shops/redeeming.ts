import type { DeliveryAddress } from '@/core/shop/addresses'
import { shop } from '@/core/api/shop'
import { isReplyLost } from '@/core/api/failures'
import { isSameText } from '@/core/api/look-up'
import { stageOf } from '@/core/orders/order-stages'
import { paymentFor, setPaymentStatus } from '@/core/orders/payments'
import { blankIfRefused, parseRecord } from '@/core/api/records'
import { fetchPhoneClockLeadMs } from '@/core/api/phone-clock'
import { orderNumberIn, useOrderOnce } from '@/ui/orders/order-once'
import { blankPointsOrder, POINTS_ORDER_STATUS, stateAt, type PointsOrder } from '../user/order/points-orders'
import type { RewardDetail } from './rewards'

const fetchOrder = async (id: string) => parseRecord(await shop.redemption({ id }), blankPointsOrder)

/**
 * Whether the user still has to pay an order, or has paid it without hearing so, as the reply got lost. An order that
 * was just paid doesn't count, even if the servers don't know that yet: the user wants a second one.
 */
function isOpen(order: PointsOrder, now: number, money: number) {
  const name = `points:${order.id}` as const
  const stage = stageOf(name, stateAt(order, now))
  const word = paymentFor(name)?.word
  // If an order costs money, too, the user hears of the payment on the page where they pay.
  return stage === 'unpaid' ? word !== 'paid' : stage === 'done' && word === 'open' && !money
}

/** Returns the id of an open order for the same goods at the price that the page shows. */
async function findOpen(goodsId: number, score: number, money: number) {
  const { data } = await blankIfRefused(shop.redemptions({ status: -1, page: 1 }), { data: [blankPointsOrder] })
  const now = (Date.now() - (await fetchPhoneClockLeadMs())) / 1000
  const made = data.find(
    order =>
      isOpen(order, now, money) &&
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
    find: findOpen,
    waits: true,
    nameOf: id => `points:${id}`,
  }))

  return async (to: DeliveryAddress, { scoreprice, money }: Pick<RewardDetail, 'scoreprice' | 'money'>) => {
    const address_id = Number(to.id)
    const { orderid: order_id } = await order(address_id, Number(scoreprice), Number(money))
    if (!order_id) return undefined
    // The price comes from the order, as the page may show an outdated one.
    const { order_id: order_no, order_goods, address_info, status } = await fetchOrder(order_id)
    const name = `points:${order_id}` as const
    const isDone = stageOf(name, status) === 'done'
    // The user may have chosen another address since. It can be changed until the goods are sent.
    const isSent = Number(status) > POINTS_ORDER_STATUS.paid
    if (!isSent && !isSameAddress(address_info, to)) await shop.moveRedemption({ order_id, address_id })
    // The user now hears of the payment, so their next order is another one.
    if (isDone) setPaymentStatus([name])
    const { score: branch, money: price } = order_goods[0]
    return { order_id, order_no, branch, price, isDone }
  }
}

/** Pays an order that costs only points. If the reply gets lost, the next try finds the order, even if it is paid. */
export async function payWithPoints(order_id: string) {
  const name = `points:${order_id}` as const
  setPaymentStatus([name], 'open')
  try {
    await shop.payRedemption({ order_id, type: 'alipay', from: 'app' })
    setPaymentStatus([name])
  } catch (error) {
    if (!isReplyLost(error)) setPaymentStatus([name])
    throw error
  }
}
