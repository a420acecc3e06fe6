import { v1 } from '@/core/api/v1'
import { take, takeList } from '@/core/records'
import { toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { usePage } from '@/platform/pages'
import { useCreation } from '@/ui/actions/creation'
import type { Kind } from '../kinds'
import type { Run } from './run'

/** One of the user's records, as their history shows it. */
interface Saved {
  id?: number
  title: string
  sports_name: string
  /** In minutes. */
  sports_timenum: number | string
}
/** The run of a Sunday is looked for on a Monday, too. */
const EVER = 0

/** Saves the workout of the calling page, once, and opens its result in place of the page. */
export function useSaving(run: Run, { name, plate }: Kind, end: () => void) {
  const { query, replace, relaunch } = usePage()
  const titleOf = ({ distanceNum }: Run) => `户外${name} ${distanceNum}公里`

  const create = useCreation((sports_name: string, seconds: number) => ({
    name: `run ${run.began}`,
    by: [sports_name, seconds],
    where: '运动历史记录',
    many: true,
    unique: true,
    async create() {
      run.sent = true
      try {
        const id = await v1.saveHistorySports<number>({
          sports_name,
          sports_num: run.distanceNum,
          sports_timenum: seconds,
          sports_heats: run.calories,
          plate_type: plate,
          pace: run.pace.replaceAll("'", '’'),
        })
        return { id: Number(id) || undefined, alike: 0 }
      } catch (error) {
        run.sent = error instanceof HttpFailure
        throw error
      }
    },
    /** Many run the same way in the same time again and again: with one more of them, this one is there. */
    async find(name, seconds) {
      const days = take(await v1.historyData({ limit: 10, page: 1, datetype: EVER }), {
        data: [] as { record: Saved[] | null }[],
      })
      const saved = days.data
        .flatMap(({ record }) => takeList(record))
        .filter(
          ({ title, sports_name, sports_timenum }) =>
            `${title} ${sports_name}`.includes(name) && Math.abs(Number(sports_timenum) - seconds / 60) <= 1,
        )
      const newest = Math.max(...saved.map(({ id }) => id ?? 0))
      return saved.length ? { id: newest || undefined, alike: saved.length } : undefined
    },
  }))

  return async (seconds: number) => {
    const saved = await create(titleOf(run), seconds)
    if (!saved) return
    end()
    const { id = 0 } = saved
    const result = { id, type: plate, title: titleOf(run) }
    if (id === 0) {
      toast('这次运动已经保存')
      relaunch('/pages/sport/AIClass')
    } else if (query.type) replace('/pages/SportsRoute/sportend', { ...result, cardId: query.cardId })
    else replace('/pages/sport/sportOver', result)
  }
}
