import { Refusal } from '@/core/failures'
import type { OrderStage } from '@/core/order-stages'
import { useDraft } from '@/platform/pages'
import { useCreation } from '@/ui/actions/creation'

interface Calls<Wanted extends unknown[]> {
  /** Where the user finds it. */
  where: string
  /** Answers its number. */
  create(...wanted: Wanted): Promise<string>
  /** Looks for it when no reply came. */
  find?(...wanted: Wanted): Promise<string | undefined>
  stageOf(orderid: string): Promise<OrderStage>
}

/**
 * For a page that orders something and has it paid. The order is made once: whoever comes back from a payment that
 * failed, or reloads, pays the same one, unless that is over or something else is wanted now.
 */
export function useOrderOnce<Wanted extends unknown[]>({ stageOf, ...calls }: Calls<Wanted>) {
  const made = useDraft({ orderid: '', wanted: '' }, 'order')
  const order = useCreation(calls, 'ordering')

  async function stageNow(wanted: string): Promise<OrderStage> {
    if (!made.orderid || made.wanted !== wanted) return 'over'
    try {
      return await stageOf(made.orderid)
    } catch (error) {
      if (error instanceof Refusal) return 'over'
      throw error
    }
  }

  return async (...wanted: Wanted) => {
    const text = JSON.stringify(wanted)
    const stage = await stageNow(text)
    if (stage === 'over') Object.assign(made, { orderid: (await order(...wanted)) ?? '', wanted: text })
    return { orderid: made.orderid, isDone: stage === 'done' }
  }
}
