import { addon } from '@/core/api/addon'
import { Refusal } from '@/core/failures'
import { take } from '@/core/records'
import { useDraft } from '@/platform/pages'
import { useCreation } from '@/ui/creation'
import type { MatchChoice } from './match-choice'

interface OrderRow {
  orderid: string
  status: number | string
  match?: { title: string }
  batch?: { name: string }
}
type State = 'unpaid' | 'done' | 'over'

/** Waits to be paid; is paid and waits for the draw, or has won it. With any other number nothing comes of it. */
const states: Partial<Record<string, State>> = { 0: 'unpaid', 1: 'done', 7: 'done' }
const stateOf = (status: number | string) => states[status] ?? 'over'

/**
 * The order for a choice. It is made once: whoever comes back from a payment that failed, or reloads, pays the same one,
 * unless that is over.
 */
export function useMatchOrder({ match_id, tranches, shortage }: MatchChoice) {
  const made = useDraft({ orderid: '' }, 'order')

  const create = useCreation(
    {
      where: '我的订单',
      async create(amount: string, _title: string) {
        const wanted = { match_id, batch_id: tranches.id, material_id: shortage.id, memo: '55456465', amount }
        return take(await addon.orderCreate(wanted), { orderid: '' }).orderid
      },
      async find(_amount, title) {
        const { rows } = take(await addon.orderList({ page: 1, limit: 10 }), { rows: [] as OrderRow[] })
        return rows.find(
          ({ status, match, batch }) =>
            stateOf(status) !== 'over' && match?.title === title && batch?.name === tranches.name,
        )?.orderid
      },
    },
    'ordering',
  )

  async function stateOfMade(): Promise<State> {
    if (!made.orderid) return 'over'
    try {
      return stateOf(take(await addon.orderInfo({ orderid: made.orderid }), { status: 0 }).status)
    } catch (error) {
      if (error instanceof Refusal) return 'over'
      throw error
    }
  }

  return async (amount: string, title: string) => {
    const state = await stateOfMade()
    if (state === 'over') made.orderid = (await create(amount, title)) ?? ''
    return { orderid: made.orderid, isDone: state === 'done' }
  }
}
