import { timeToTimestamp } from '@/core/dates'
import { serverNow } from '@/ui/page/server-clock'

/** A puzzle activity, as far as its times and the user's cards decide where it goes on. */
export interface PuzzleActivity {
  star_time: string
  end_time: string
  lottery_time: string
  /** The user has chosen cards. */
  selectSpell: unknown
}

/** The page of a puzzle that is due now, or why there is none: nothing has begun, or the user did not take part. */
export function puzzlePage({ star_time, end_time, lottery_time, selectSpell }: PuzzleActivity, now = serverNow()) {
  const [start, end, draw] = [star_time, end_time, lottery_time].map(timeToTimestamp)
  if (now > start && now < end) return selectSpell ? 'detail' : 'index'
  const page = now > draw ? 'prize' : now > end && now < draw ? 'detail' : undefined
  return page ? (selectSpell ? page : 'missed') : 'early'
}
