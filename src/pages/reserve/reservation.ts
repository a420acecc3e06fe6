import { today } from '@/core/values/dates'
import { Refusal } from '@/core/api/failures'
import { session } from '@/core/session/session'
import { parseRecord } from '@/core/api/records'
import { readRecord } from '@/platform/pages'
import type { OrderState } from '@/ui/orders/OrderCard.vue'

/** A reservation for a whole day at a free venue. */
export interface Reservation {
  id: number
  chart?: { title: string; address: string }
  book_date_text: string
  book_status: number | string
  code: string
  code_img: string
  auth?: { realname: string }
}

/** A reservation as the page shows it. Before the user has reserved, the venue's page passes these values. */
export interface ShownReservation {
  /** Id of the venue. */
  id: string
  name: string
  phone: string
  placeName: string
  address: string
  time: string
  /** The server's record, once the reservation is made. */
  kept?: Reservation
}

export const isUsable = (status: number | string) => Number(status) === 1

export const stateOf = (status: number | string): OrderState =>
  isUsable(status) ? { text: '可使用' } : { text: '已过期', look: 'over' }

/**
 * A reservation as it is shown before it is made. Its date is always today, even if the page was opened yesterday, as
 * no other day can be reserved.
 */
export function newReservation(prefill?: string): ShownReservation {
  const shown = readRecord<ShownReservation>(prefill)
  if (!shown?.name) throw new Refusal('没有取到实名信息，请返回重试')
  return { ...shown, time: today() }
}

export function madeReservation(answer: unknown): ShownReservation {
  const blank = { id: 0, book_date_text: '', book_status: 0, code: '', code_img: '' }
  const kept = parseRecord(answer, { ...blank, chart: { title: '', address: '' }, auth: { realname: '' } })
  const { auth, chart, book_date_text: time } = kept
  const { mobile: phone = '' } = session.vuex_user
  return { id: '', name: auth.realname, phone, placeName: chart.title, address: chart.address, time, kept }
}
