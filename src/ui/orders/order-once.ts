import { lookUp } from '@/core/api/look-up'
import { fetchOrderStage, isActiveStage, type OrderName, type OrderStage } from '@/core/orders/order-stages'
import { isThere, parseRecord } from '@/core/api/records'
import { useDraft } from '@/platform/pages'
import { useCreation, type Creation } from '@/ui/actions/creation'

/**
 * The number of a new order, from the server's reply. Empty if the reply doesn't contain it: `find` then looks for the
 * order.
 */
export const orderNumberIn = (answer: unknown) => (isThere(answer) ? parseRecord(answer, { orderid: '' }).orderid : '')

/** How to create and find an order. Both return its number. */
interface Ordering<By extends unknown[]> extends Creation<By, string, string> {
  nameOf(orderid: string): OrderName
  /**
   * Whether `find` returns only unpaid orders. Such an order is then used instead of a new one, even if another page or
   * phone has made it.
   */
  waits?: boolean
}

/**
 * For a page on which the user orders and pays something. The order is made only once: if the payment fails or the page
 * is reloaded, the next try pays the same order, unless that is no longer valid or the user now wants something else.
 */
export function useOrderOnce<Values extends unknown[], By extends unknown[] = []>(
  describe: (...values: Values) => Ordering<By>,
) {
  const made = useDraft({ orderid: '', digest: '' }, 'order')
  let stage: OrderStage = 'over'
  let wanted = ''

  async function stageNow(nameOf: Ordering<By>['nameOf']): Promise<OrderStage> {
    if (!made.orderid || made.digest !== wanted) return 'over'
    const seen = await lookUp(() => fetchOrderStage(nameOf(made.orderid)))
    // If it is unknown whether the order is paid, take it for unpaid: the attempt to pay it will settle that.
    return seen?.isRefused ? 'over' : (seen?.found ?? 'unpaid')
  }

  const order = useCreation((...values: Values) => {
    const { nameOf, waits, ...ordering } = describe(...values)
    const { find, by = [] as unknown[] as By } = ordering
    return {
      ...ordering,
      name: 'ordering',
      async reuse(digest: string) {
        wanted = digest
        stage = await stageNow(nameOf)
        if (isActiveStage(stage)) return made.orderid
        return waits && find ? (await lookUp(() => find(...by)))?.found : undefined
      },
    }
  })

  return async (...values: Values) => {
    const orderid = (await order(...values)) ?? ''
    Object.assign(made, { orderid, digest: wanted })
    return { orderid, isDone: stage === 'done' }
  }
}
