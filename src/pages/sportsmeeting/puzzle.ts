import { timeToTimestamp } from '@/core/values/dates'
import { serverNow } from '@/ui/page/server-clock'

/** The fields of a puzzle activity that decide which of its pages is due. */
export interface PuzzleActivity {
  star_time: string
  end_time: string
  lottery_time: string
  /** Set once the user has chosen which puzzle cards to collect. */
  selectSpell: unknown
}

/** The page of a puzzle that is due now; `early` if none is yet, `missed` if the user didn't take part. */
export function puzzlePage({ star_time, end_time, lottery_time, selectSpell }: PuzzleActivity, now = serverNow()) {
  const [start, end, draw] = [star_time, end_time, lottery_time].map(timeToTimestamp)
  if (now > start && now < end) return selectSpell ? 'detail' : 'index'
  const page = now > draw ? 'prize' : now > end && now < draw ? 'detail' : undefined
  return page ? (selectSpell ? page : 'missed') : 'early'
}
