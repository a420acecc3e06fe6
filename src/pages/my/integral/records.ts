import { v1 } from '@/core/api/v1'
import type { Paged } from '@/core/api/client'
import { usePagedList, withRows } from '@/ui/lists/paged-list'

/** Something that was gained or spent. */
export interface Posting {
  title: string
  time: string
  amount: number | string
}

/** What was gained has the number 1, what was spent 2. */
export type Kind = 1 | 2

export const usePointsRecords = (status: Kind) =>
  usePagedList(async page => {
    type Row = { memo: string; createtime: string; score: number | string }
    const list = await v1.getIntegralList<Paged<Row> & { score: number }>({ status, page, limit: 10 })
    return withRows(list, ({ memo, createtime, score }): Posting => ({ title: memo, time: createtime, amount: score }))
  })

export const useCalorieRecords = (type: Kind) =>
  usePagedList(async page => {
    type Row = { title: string; create_time: string; calories: number | string }
    const list = await v1.CaloriesBrankList<Paged<Row>>({ type, page, limit: 10 })
    return withRows(list, ({ title, create_time, calories }): Posting => ({
      title,
      time: create_time,
      amount: calories,
    }))
  })
