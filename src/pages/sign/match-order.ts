import { addon } from '@/core/api/addon'
import { isActiveStage, stageOf } from '@/core/orders/order-stages'
import { parseRecord } from '@/core/api/records'
import { orderNumberIn, useOrderOnce } from '@/ui/orders/order-once'
import type { MatchChoice } from './match-choice'

interface OrderRow {
  orderid: string
  status: number | string
  match?: { title: string }
  batch?: { name: string }
}

/** Places an order for a match, with the chosen group and race pack. `amount` is in yuan. */
export const useMatchOrder = ({ match_id, tranches, shortage }: MatchChoice) =>
  useOrderOnce((amount: string, title: string) => ({
    where: '我的 - 订单',
    by: [title, tranches.name, shortage.tittle],
    async create() {
      const wanted = { match_id, batch_id: tranches.id, material_id: shortage.id, memo: '55456465', amount }
      return orderNumberIn(await addon.orderCreate(wanted))
    },
    async find(title, group, pack) {
      const { rows } = parseRecord(await addon.orderList({ page: 1, limit: 10 }), { rows: [] as OrderRow[] })
      const found = rows.find(
        ({ orderid, status, match, batch }) =>
          isActiveStage(stageOf(`entry:${orderid}`, status)) && match?.title === title && batch?.name === group,
      )
      // The order that was found may be for another race pack. The list doesn't name the pack, so the order itself is
      // loaded.
      if (!found) return undefined
      const { material } = parseRecord(await addon.orderInfo({ orderid: found.orderid }), { material: { title: '' } })
      return material.title === pack ? found.orderid : undefined
    },
    nameOf: orderid => `entry:${orderid}`,
  }))
