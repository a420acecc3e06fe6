import { api } from '@/core/api/v1'
import type { Query } from '@/platform/pages'

interface Saved {
  userClockIn?: { clock_in_num: number; cur_even_clock_in_num: number }
}

/** Sends a session's result where its purpose wants it; nothing where it counts only when the goal is reached. */
export function saveResult(query: Query) {
  const { num, kcal, name, project_id, gym_id, my_id, ai_id, debris_id, active_id, status, unit } = query
  const [minutes, seconds] = (query.time ?? '0:0').split(':').map(Number)
  const time = 60 * minutes + seconds
  switch (query.type) {
    case '5':
      return api.addGym<Saved>(gym_id, project_id, num, kcal, time)
    case '6':
      return api.planMySportsRecordSave<Saved>(my_id, ai_id)
    case '9':
      return query.accomplish === 'true' ? api.taskStatusSave<Saved>(debris_id, num, time, kcal) : undefined
    case '10':
      return api.schoolSave<Saved>(active_id, project_id, num, time, status, name, unit, kcal)
    default:
      return api.recordsave<Saved>(query.sports_id, name, time, kcal, num, ' ', project_id, ' ')
  }
}
