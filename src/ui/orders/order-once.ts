import { lookUp } from '@/core/look-up'
import { askStage, isStanding, type OrderName, type OrderStage } from '@/core/order-stages'
import { isThere, take } from '@/core/records'
import { useDraft } from '@/platform/pages'
import { useCreation, type Creation } from '@/ui/actions/creation'

/** The number of a new order. Servers that only say yes name none: then this is empty, and the order is looked for. */
export const numberIn = (answer: unknown) => (isThere(answer) ? take(answer, { orderid: '' }).orderid : '')

/** What creates an order answers its number. */
interface Ordering<By extends unknown[]> extends Creation<By, string, string> {
  nameOf(orderid: string): OrderName
  /** What `find` answers waits to be paid: also one that was made elsewhere is taken instead of another. */
  waits?: boolean
}

/**
 * For a page that orders something and has it paid. The order is made once: whoever comes back from a payment that
 * failed, or reloads, pays the same one, unless that is over or something else is wanted now.
 */
export function useOrderOnce<Values extends unknown[], By extends unknown[] = []>(
  describe: (...values: Values) => Ordering<By>,
) {
  const made = useDraft({ orderid: '', digest: '' }, 'order')
  let stage: OrderStage = 'over'
  let wanted = ''

  async function stageNow(nameOf: Ordering<By>['nameOf']): Promise<OrderStage> {
    if (!made.orderid || made.digest !== wanted) return 'over'
    const seen = await lookUp(() => askStage(nameOf(made.orderid)))
    // Where nobody can tell how the order stands, its payment will.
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
        if (isStanding(stage)) return made.orderid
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
