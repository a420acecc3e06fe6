import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'
import { inBackground, isOfNothing } from '@/core/failures'
import { isRecord } from '@/core/records'
import { isPast } from '@/ui/days/written'
import { withRows } from '@/ui/lists/paged-list'

/** What lists and pages tell of an instructor at a glance. */
export const blankProfile = {
  ...{ id: 0, realname: '', sex: '', head_portrait: '', age_range: '' },
  levelsports: [{ title: '' }],
}
export type Profile = typeof blankProfile

/** What they have done, and how pupils found it. */
export const blankDuty = { score: 0, resumption_duration: 0, resumption_num: 0, resumption_cishu: 0 }

/** A booked hour, as the pupil sees it. */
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

export const OPEN = 0
export const DONE = 1
/** The servers leave a lesson open that nobody has finished; once its day is over, nobody waits for it. */
const isMissed = ({ book_date }: Booking) => isPast(book_date)

const FEW = 10
/** The missed ones must not hide those to come: it asks on until there are a few, or no more. */
async function bookingsIn(status: number) {
  const found: Booking[] = []
  for (let page = 1, last = 1; page <= last; page++) {
    const answer = await v1.myBook<Paged<Booking>>({ page, limit: FEW, status })
    found.push(...withRows(answer, row => row).data)
    const isEnough = status !== OPEN || found.filter(row => !isMissed(row)).length >= FEW
    if (!isEnough && isRecord(answer)) last = Number(answer.last_page ?? 1)
    else break
  }
  return found
}

/** Those to come, or those that are over: the missed ones are marked. */
export async function fetchBookings(status: number) {
  if (status === OPEN) return (await bookingsIn(OPEN)).filter(booking => !isMissed(booking))
  const missed = (await inBackground(() => bookingsIn(OPEN)))?.filter(isMissed) ?? []
  const done = await bookingsIn(status).catch((error: unknown) => {
    if (isOfNothing(error)) return []
    throw error
  })
  return [...done, ...missed.map(booking => ({ ...booking, isMissed: true }))]
}
