import { lookUp } from '@/core/look-up'
import type { OrderStage } from '@/core/order-stages'
import { isThere, take } from '@/core/records'
import { useDraft } from '@/platform/pages'
import { useCreation, type Creation } from '@/ui/actions/creation'

/** Of an order that was made. Some servers only say yes, and it has to be looked for: then this is empty. */
export const numberIn = (answer: unknown) => (isThere(answer) ? take(answer, { orderid: '' }).orderid : '')

/** What creates an order answers its number. */
interface Calls<Wanted extends unknown[]> extends Pick<Creation<Wanted, string>, 'where' | 'create' | 'find'> {
  stageOf(orderid: string): Promise<OrderStage>
}

/**
 * For a page that orders something and has it paid. The order is made once: whoever comes back from a payment that
 * failed, or reloads, pays the same one, unless that is over or something else is wanted now.
 */
export function useOrderOnce<Wanted extends unknown[]>({ stageOf, ...calls }: Calls<Wanted>) {
  const made = useDraft({ orderid: '', digest: '' }, 'order')
  let stage: OrderStage = 'over'
  let wanted = ''

  async function stageNow(): Promise<OrderStage> {
    if (!made.orderid || made.digest !== wanted) return 'over'
    const seen = await lookUp(() => stageOf(made.orderid))
    // Where nobody can tell, its payment will.
    return seen?.isRefused ? 'over' : (seen?.found ?? 'unpaid')
  }

  const order = useCreation(
    {
      ...calls,
      async reuse(digest) {
        wanted = digest
        stage = await stageNow()
        return stage === 'over' ? undefined : made.orderid
      },
    },
    'ordering',
  )

  return async (...wantedNow: Wanted) => {
    const orderid = (await order(...wantedNow)) ?? ''
    Object.assign(made, { orderid, digest: wanted })
    return { orderid, isDone: stage === 'done' }
  }
}
