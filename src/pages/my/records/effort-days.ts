import { v1 } from '@/core/api/v1'
import { listOf } from '@/core/records'
import { useContent } from '@/ui/page/content'
import { usePagedList } from '@/ui/lists/paged-list'

export interface EffortDay {
  date: string
  record: {
    icon: string
    title: string
    sports_name: string
    sports_timenum: number | string
    sports_heats: number | string
  }[]
}

/** What somebody did in a period, day by day, and its sum. All periods are asked for as the page opens. */
export function useEffortDays(datetype: number, limit: number) {
  const list = usePagedList(
    // Nothing tells a day from all others: 12月24日 comes again after a year, maybe with the same minutes of skipping.
    page => v1.historyData<{ data: EffortDay[]; totalpage: number }>({ limit, page, datetype }),
    { row: { record: [{}] as EffortDay['record'] } },
  )
  list.start()
  const sum = useContent(async () => {
    const [sum] = await listOf(v1.mySportData<{ timenum?: number; heats?: number }[]>({ datetype }))
    return { timenum: sum?.timenum, heats: sum?.heats }
  })
  return { list, sum }
}
