import { api } from '@/core/api/v1'
import { accepted } from '@/core/reply'
import { toast } from '@/platform/dialogs'
import { replace, type Query } from '@/platform/pages'
import type { Kind } from '../kinds'
import type { Run } from './run'

/** Saves a workout and opens its result in place of the page; a refused one stays as it is. */
export async function saveWorkout(run: Run, { name, plate }: Kind, seconds: number, { type: isRoute, cardId }: Query) {
  const title = `户外${name} ${run.distanceNum}公里`
  const pace = run.pace.replaceAll("'", '’')
  const { data: reply } = await api.saveHistorySports<number>(
    title,
    run.distanceNum,
    seconds,
    run.calories,
    plate,
    pace,
  )
  if (!accepted(reply)) return toast(reply.msg || '保存失败，运动还在', { duration: 1500 })
  const result = { id: reply.data, type: plate, title }
  if (isRoute) replace('/pages/SportsRoute/sportend', { ...result, cardId })
  else replace('/pages/sport/sportOver', result)
}
