import type { Paged } from '@/core/api/client'
import { v1 } from '@/core/api/v1'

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
}

export const OPEN = 0
export const DONE = 1
export const fetchBookings = (status: number) => v1.myBook<Paged<Booking>>({ page: 1, limit: 10, status })
