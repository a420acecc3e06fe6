import { refuse } from '../../refusal'
import { dayOf, inDays, momentOf } from '../dates'
import { recordsOfPeople } from '../records'
import { isHeld, markOrderPaid, placeOrder, type Order } from '../shop/orders'
import { sampleUsers } from '../people/people'
import { daysAhead, hoursOf, priceOf, venueOf, venues, type CourtKind, type TicketType, type Venue } from './venues'

/** One court for one hour. */
export interface CourtHour {
  /** Number of the court, counted from 0. */
  court: number
  hour: number
}

interface Contact {
  name: string
  mobile: string
  remark: string
}

/** What somebody ordered at a venue: courts of a day, or tickets. */
export interface Booking extends Contact {
  /** Bookings of courts and bookings of tickets are numbered separately, so one of each may have the same id. */
  id: number
  order: Order
  venue: Venue
  courts?: { kind: CourtKind; day: string; slots: CourtHour[] }
  tickets?: { ticket: TicketType; count: number }
}

/** A day that a person has reserved at a venue where visitors pay nothing. */
export interface Reservation {
  id: number
  person: number
  venue: Venue
  day: string
  code: string
}

const MINUTES_TO_PAY = 5
const TICKET_DAYS = 30

export const bookings: Booking[] = []
const reservations = recordsOfPeople<Reservation>({ outliveAccount: true })

/** A person's bookings, the newest first. */
export const bookingsOf = (person: number) => bookings.filter(({ order }) => order.person === person).reverse()
export const bookingsAt = (staff: number) => bookings.filter(({ venue }) => venue.staff.includes(staff)).reverse()

/**
 * The venues where a person works, whether they lead one, and what was sold there today. Undefined if they work at
 * none.
 */
export function workplacesOf(person: number) {
  const theirs = venues.filter(({ staff }) => staff.includes(person))
  const today = dayOf(new Date())
  const sold = bookingsAt(person).filter(
    ({ order }) => order.paid && dayOf(order.paid) === today && order.state !== 'refunded',
  )
  return theirs.length
    ? {
        shop: theirs.map(({ name }) => name).join('、'),
        leads: theirs.some(({ staff }) => staff[0] === person),
        today: sold.reduce((sum, { order }) => sum + order.yuan, 0),
      }
    : undefined
}

export type BookingKind = 'courts' | 'tickets'
export const bookingOf = (kind: BookingKind, id: number) =>
  bookings.find(booking => booking[kind] && booking.id === id) ?? refuse('订单不存在')

/** Whether a slot can't be booked, as somebody has it or its hour has begun. */
export const isTaken = (kind: CourtKind, day: string, { court, hour }: CourtHour) =>
  momentOf(`${day} ${hour}:00`) <= new Date() ||
  isRegular(kind, day, { court, hour }) ||
  bookings.some(
    ({ order, courts }) =>
      courts?.kind === kind &&
      courts.day === day &&
      isHeld(order) &&
      courts.slots.some(slot => slot.court === court && slot.hour === hour),
  )

/** Whether a team or a school has the slot: made up, so that some are always taken. */
const isRegular = ({ id }: CourtKind, day: string, { court, hour }: CourtHour) =>
  (id * 7 + Number(day.slice(-2)) * 5 + court * 3 + hour * 11) % 9 < 2

/** A day's timetable of courts, one row an hour: what a court costs, and which courts are taken. */
export const gridOf = (venue: Venue, kind: CourtKind, day: string) =>
  hoursOf(venue).map(hour => ({
    hour,
    isClosed: venue.closed.includes(hour),
    price: priceOf(kind, momentOf(day), hour),
    points: kind.points,
    taken: Array.from({ length: kind.courts }, (_, court) => isTaken(kind, day, { court, hour })),
  }))

interface WantedCourts {
  venue: number
  kind: number
  day: string
  slots: CourtHour[]
}

export function bookCourts(person: number, { venue: id, kind: kindId, day, slots }: WantedCourts, contact: Contact) {
  const venue = venueOf(id)
  const kind = venue.courts.find(({ id }) => id === kindId) ?? refuse('场地不存在')
  const isOffered = ({ court, hour }: CourtHour) =>
    Number.isInteger(court) &&
    court >= 0 &&
    court < kind.courts &&
    hoursOf(venue).includes(hour) &&
    !venue.closed.includes(hour)
  if (!slots.length || !daysAhead().map(dayOf).includes(day) || !slots.every(isOffered)) refuse('请选择场次')
  if (slots.some(slot => isTaken(kind, day, slot))) refuse('所选场次已被预订，请重新选择')
  const order = placeOrder({
    person,
    title: `${venue.name} ${kind.sport}`,
    yuan: slots.reduce((sum, { hour }) => sum + priceOf(kind, momentOf(day), hour), 0),
    points: slots.length * kind.points,
    minutes: MINUTES_TO_PAY,
    until: momentOf(`${day} ${Math.max(...slots.map(({ hour }) => hour)) + 1}:00`),
  })
  return addBooking({ ...contact, order, venue, courts: { kind, day, slots } })
}

export function buyTickets(person: number, id: number, count: number, contact: Contact) {
  const venue = venues.find(({ tickets }) => tickets.some(ticket => ticket.id === id)) ?? refuse('票券不存在')
  const ticket = venue.tickets.find(ticket => ticket.id === id)!
  if (!Number.isInteger(count) || count < 1 || count > 999) refuse('票券数量不正确')
  const order = placeOrder({
    person,
    title: `${venue.name} ${ticket.title}`,
    yuan: ticket.yuan * count,
    points: ticket.points * count,
    minutes: MINUTES_TO_PAY,
    until: inDays(TICKET_DAYS + 1),
  })
  return addBooking({ ...contact, order, venue, tickets: { ticket, count } })
}

function addBooking(wanted: Omit<Booking, 'id'>) {
  const alike = bookings.filter(({ courts }) => !courts === !wanted.courts)
  const booking = { ...wanted, id: 101 + alike.length }
  bookings.push(booking)
  return booking
}

export const reservationsOf = (person: number) =>
  reservations.filter(reservation => reservation.person === person).reverse()

export const isOpen = ({ day }: Reservation) => day >= dayOf(new Date())

/** A person's reservation at a venue, for today or later. */
export const reservationAt = (person: number, venue: Venue) =>
  reservationsOf(person).find(reservation => reservation.venue === venue && isOpen(reservation))

export function reserve(person: number, id: number, day: string) {
  const venue = venueOf(id)
  if (!venue.isFree) refuse('该场馆需要购票或预订场地')
  if (!daysAhead().map(dayOf).includes(day)) refuse('预约日期不正确')
  if (reservationAt(person, venue)) refuse('您已预约过该场馆')
  const number = reservations.length + 1
  const reservation = { id: number, person, venue, day, code: String(730_114 + number * 7919) }
  reservations.push(reservation)
  return reservation
}

/** Finds the door for a code. The person needs a reservation or a booked court for today, or a paid ticket. */
export function doorFor(person: number, code: string) {
  const venue = venues.find(({ doors }) => doors.some(door => door.code === code)) ?? refuse('没有找到您在这里的预约')
  const today = dayOf(new Date())
  const isBooked = bookingsOf(person).some(
    booking =>
      booking.venue === venue &&
      ['paid', 'used'].includes(booking.order.state) &&
      (!booking.courts || booking.courts.day === today),
  )
  if (!isBooked && reservationAt(person, venue)?.day !== today) refuse('没有找到您在这里的预约')
  return { venue, door: venue.doors.find(door => door.code === code)! }
}

const { qing, zhe } = sampleUsers
const contactOf = (name: string, mobile: string) => ({ name, mobile, remark: '' })

/** Books the first free hour of an evening, as sample data. */
function bookSampleCourt(person: number, venue: Venue, days: number, contact: Contact) {
  const [kind] = venue.courts
  const day = dayOf(inDays(days))
  const slot = [19, 20, 18, 17]
    .flatMap(hour => Array.from({ length: kind!.courts }, (_, court) => ({ court, hour })))
    .find(slot => !isTaken(kind!, day, slot))!
  return bookCourts(person, { venue: venue.id, kind: kind!.id, day, slots: [slot] }, contact)
}

markOrderPaid(buyTickets(qing.id, venueOf(2).tickets[0]!.id, 2, contactOf('许青禾', qing.mobile)).order)
markOrderPaid(bookSampleCourt(qing.id, venueOf(3), 1, contactOf('许青禾', qing.mobile)).order)
markOrderPaid(bookSampleCourt(zhe.id, venueOf(1), 2, contactOf('陈哲', zhe.mobile)).order)
reserve(qing.id, 8, dayOf(inDays(0)))
