import { v1 } from '@/core/api/v1'
import { listOrEmpty } from '@/core/api/records'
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

/**
 * The user's workouts in a period, day by day, and their total. Loaded as the page opens, even if the period isn't
 * shown yet.
 */
export function useEffortDays(datetype: number, limit: number) {
  const list = usePagedList(
    // The rows have no key: 12月24日 comes again after a year, maybe with the same workouts.
    page => v1.historyData<{ data: EffortDay[]; totalpage: number }>({ limit, page, datetype }),
    { row: { record: [{}] as EffortDay['record'] } },
  )
  list.start()
  const sum = useContent(async () => {
    const [sum] = await listOrEmpty(v1.mySportData<{ timenum?: number; heats?: number }[]>({ datetype }))
    return { timenum: sum?.timenum, heats: sum?.heats }
  })
  return { list, sum }
}
