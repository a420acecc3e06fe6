import { v1 } from '@/core/api/v1'
import type { Query } from '@/platform/pages'

export interface Saved {
  userClockIn?: { clock_in_num: number; cur_even_clock_in_num: number }
}

/** Sends a session's result where its purpose wants it. */
export function saveResult(query: Query) {
  const { num, kcal, name, project_id, gym_id, my_id, ai_id, debris_id, active_id, status, unit } = query
  const [minutes, seconds] = (query.time ?? '0:0').split(':').map(Number)
  const time = 60 * minutes + seconds
  switch (query.type) {
    case '5':
      return v1.addGym<Saved>({ gym_id, project_id, number: num, calories: kcal, time_cost: time })
    case '6':
      return v1.planMySportsRecordSave<Saved>({ my_id, ai_id })
    case '9':
      return v1.taskStatusSave<Saved>({ id: debris_id, sports_num: num, sports_timenum: time, sports_heats: kcal })
    case '10':
      return v1.schoolSave<Saved>({
        activity_id: active_id,
        project_id,
        number: num,
        duration: time,
        status,
        project_name: name,
        unit,
        calories: kcal,
      })
    default:
      return v1.recordsave<Saved>({
        sports_id: query.sports_id,
        sports_name: name,
        sports_timenum: time,
        sports_heats: kcal,
        sports_num: num,
        video_path: ' ',
        project_id,
        icon: ' ',
      })
  }
}
