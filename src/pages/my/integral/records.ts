import { v1 } from '@/core/api/v1'
import type { Paged } from '@/core/api/client'
import { usePagedList, withRows } from '@/ui/lists/paged-list'

/** An entry of points or calories, earned or spent. */
export interface Transaction {
  title: string
  time: string
  amount: number | string
}

/** 1 for what was earned, 2 for what was spent. */
export type TransactionKind = 1 | 2

export const usePointsRecords = (status: TransactionKind) =>
  usePagedList(async page => {
    type Row = { memo: string; createtime: string; score: number | string }
    const list = await v1.getIntegralList<Paged<Row> & { score: number }>({ status, page, limit: 10 })
    return withRows(list, ({ memo, createtime, score }): Transaction => ({
      title: memo,
      time: createtime,
      amount: score,
    }))
  })

export const useCalorieRecords = (type: TransactionKind) =>
  usePagedList(async page => {
    type Row = { title: string; create_time: string; calories: number | string }
    const list = await v1.CaloriesBrankList<Paged<Row>>({ type, page, limit: 10 })
    return withRows(list, ({ title, create_time, calories }): Transaction => ({
      title,
      time: create_time,
      amount: calories,
    }))
  })
