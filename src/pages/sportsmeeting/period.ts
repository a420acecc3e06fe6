import { spanParts, twoDigits } from '@/ui/page/clock'

/** When an activity takes place, in Unix seconds. */
export interface Period {
  start_time: number | string
  end_time: number | string
}

/** Start and end of an activity, in ms. */
export const momentsOf = ({ start_time, end_time }: Period) => [start_time, end_time].map(time => Number(time) * 1000)

export function stateAt(now: number, { start_time, end_time }: Period): 'coming' | 'running' | 'over' {
  return now < Number(start_time) * 1000 ? 'coming' : now < Number(end_time) * 1000 ? 'running' : 'over'
}

/** How long it is until the activity begins or ends: "2 天 03:04:05". */
export function timeLeft(now: number, period: Period) {
  const next = stateAt(now, period) === 'coming' ? period.start_time : period.end_time
  const { days, hours, minutes, seconds } = spanParts(Number(next) * 1000 - now)
  return `${days} 天 ${[hours, minutes, seconds].map(twoDigits).join(':')}`
}
