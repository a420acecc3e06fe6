import { addon } from '@/core/api/addon'
import { take } from '@/core/records'
import { useOrderOnce, type OrderStage } from '@/ui/orders/order-once'
import type { MatchChoice } from './match-choice'

interface OrderRow {
  orderid: string
  status: number | string
  match?: { title: string }
  batch?: { name: string }
}

/** Waits to be paid; is paid and waits for the draw, or has won it. With any other number nothing comes of it. */
const stages: Partial<Record<string, OrderStage>> = { 0: 'unpaid', 1: 'done', 7: 'done' }
const stageOf = (status: number | string) => stages[status] ?? 'over'

const infoOf = async (orderid: string) =>
  take(await addon.orderInfo({ orderid }), { status: 0 as number | string, material: { title: '' } })

/** Orders what somebody chose at a match, at a price in yuan. */
export function useMatchOrder({ match_id, tranches, shortage }: MatchChoice) {
  const order = useOrderOnce({
    where: '我的订单',
    async create(amount: string, _title: string, _group: string, _pack: string) {
      const wanted = { match_id, batch_id: tranches.id, material_id: shortage.id, memo: '55456465', amount }
      return take(await addon.orderCreate(wanted), { orderid: '' }).orderid
    },
    async find(_amount, title, group, pack) {
      const { rows } = take(await addon.orderList({ page: 1, limit: 10 }), { rows: [] as OrderRow[] })
      const found = rows.find(
        ({ status, match, batch }) => stageOf(status) !== 'over' && match?.title === title && batch?.name === group,
      )
      // An earlier one may be for another pack, which the list doesn't say.
      const isIt = found && (await infoOf(found.orderid)).material.title === pack
      return isIt ? found.orderid : undefined
    },
    stageOf: async orderid => stageOf((await infoOf(orderid)).status),
  })
  return (amount: string, title: string) => order(amount, title, tranches.name, shortage.tittle)
}
