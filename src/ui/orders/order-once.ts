import { lookUp } from '@/core/look-up'
import type { OrderStage } from '@/core/order-stages'
import { isThere, take } from '@/core/records'
import { useDraft } from '@/platform/pages'
import { useCreation, type Creation } from '@/ui/actions/creation'

/** Of an order that was made. Some servers only say yes, and it has to be looked for: then this is empty. */
export const numberIn = (answer: unknown) => (isThere(answer) ? take(answer, { orderid: '' }).orderid : '')

/** What creates an order answers its number. */
interface Ordering<By extends unknown[]> extends Creation<By, string, string> {
  stageOf(orderid: string): Promise<OrderStage>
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

  async function stageNow(stageOf: Ordering<By>['stageOf']): Promise<OrderStage> {
    if (!made.orderid || made.digest !== wanted) return 'over'
    const seen = await lookUp(() => stageOf(made.orderid))
    // Where nobody can tell, its payment will.
    return seen?.isRefused ? 'over' : (seen?.found ?? 'unpaid')
  }

  const order = useCreation((...values: Values) => {
    const { stageOf, ...ordering } = describe(...values)
    return {
      ...ordering,
      name: 'ordering',
      async reuse(digest: string) {
        wanted = digest
        stage = await stageNow(stageOf)
        return stage === 'over' ? undefined : made.orderid
      },
    }
  })

  return async (...values: Values) => {
    const orderid = (await order(...values)) ?? ''
    Object.assign(made, { orderid, digest: wanted })
    return { orderid, isDone: stage === 'done' }
  }
}
