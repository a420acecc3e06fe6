import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { inBackground, meansEmpty } from '@/core/api/failures'
import { isRecord } from '@/core/api/records'
import { isPast } from '@/ui/days/compare'
import { withRows } from '@/ui/lists/paged-list'

/** An instructor's profile with default values, as lists and pages show it. */
export const blankInstructorProfile = {
  ...{ id: 0, realname: '', sex: '', head_portrait: '', age_range: '' },
  levelsports: [{ title: '' }],
}
export type InstructorProfile = typeof blankInstructorProfile

/** An instructor's rating and work so far, with default values. */
export const blankInstructorStats = { score: 0, resumption_duration: 0, resumption_num: 0, resumption_cishu: 0 }

/** A booked lesson, as the pupil sees it. */
export interface Booking {
  id: number
  instructor?: { realname: string; mobile: string } | null
  address: string
  book_date: string
  book_time: string
  yycode: string
  codeimg: string
  score: number | string | null
  isMissed?: boolean
}

export const LESSON_BOOKED = 0
export const LESSON_DONE = 1
/** Whether a lesson was missed: its day is over, but the servers still have it as booked. */
const isMissed = ({ book_date }: Booking) => isPast(book_date)

/** Loads the bookings of all pages: pupils need the code of each lesson, and want to rate it afterwards. */
async function bookingsIn(status: number) {
  const ask = (page: number) => v1.myBook<Paged<Booking>>({ page, limit: 10, status })
  const first = await ask(1)
  const last = isRecord(first) ? Number(first.last_page ?? 1) : 1
  const others = await Promise.all(Array.from({ length: last - 1 }, (_, at) => ask(at + 2)))
  return [first, ...others].flatMap(answer => withRows(answer, row => row).data)
}

/** Loads the lessons to come, or those that are over. Among the latter, missed ones are marked. */
export async function fetchBookings(status: number) {
  if (status === LESSON_BOOKED) return (await bookingsIn(LESSON_BOOKED)).filter(booking => !isMissed(booking))
  const missed = (await inBackground(() => bookingsIn(LESSON_BOOKED)))?.filter(isMissed) ?? []
  const done = await bookingsIn(status).catch((error: unknown) => {
    if (meansEmpty(error)) return []
    throw error
  })
  return [...done, ...missed.map(booking => ({ ...booking, isMissed: true }))]
}
