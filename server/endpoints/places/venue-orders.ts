import { endpoints, paged, recordsOf, refuse, say, type Fields } from '../../api'
import { placeOf } from '../../map/ground'
import {
  bookCourts,
  bookingOf,
  bookingsAt,
  bookingsOf,
  buyTickets,
  type Booking,
  type BookingKind,
} from '../../data/places/bookings'
import { clockText, dayOf, minutesAfter, timeText } from '../../data/dates'
import { cancelOrder, payText, refundOrder, stateOf, useOrder, type OrderState } from '../../data/shop/orders'
import type { Person } from '../../data/people/people'
import { hoursOf, REFUND_TEXT, venueOf } from '../../data/places/venues'

const STATES: Record<OrderState, string> = {
  unpaid: '0',
  paid: '1',
  used: '2',
  expired: '3',
  refunded: '4',
  cancelled: '5',
  closed: '6',
}

const bookingWith = (kind: BookingKind, user: Person, { id }: Fields, isStaff = false) => {
  const booking = bookingOf(kind, Number(id))
  const isTheirs = isStaff ? booking.venue.staff.includes(user.id) : booking.order.person === user.id
  return isTheirs ? booking : refuse('订单不存在')
}

/** Returns an order if the user is its buyer or works at its venue. Refuses anybody else. */
const seenBy = (kind: BookingKind, user: Person, fields: Fields) =>
  bookingWith(kind, user, fields, bookingOf(kind, Number(fields.id)).venue.staff.includes(user.id))

const timesOf = ({ courts }: Booking) =>
  courts?.slots.map(({ court, hour }) => ({
    field_index: court,
    start_time: clockText(hour),
    end_time: clockText(hour + 1),
  })) ?? []

const rowOf = (booking: Booking) => {
  const { id, order, courts, tickets } = booking
  return {
    id,
    order_no: order.number,
    ordertype: courts ? 2 : 1,
    status: STATES[stateOf(order)],
    total: order.yuan.toFixed(2),
    integral: order.points || '',
    createtime: timeText(order.created),
    title: tickets?.ticket.title,
    date: courts?.day,
    dateinfo: timesOf(booking).map(({ field_index, start_time, end_time }) => ({
      time: `${start_time}-${end_time}`,
      info: `${field_index + 1}号场地`,
    })),
  }
}

function detailOf(booking: Booking) {
  const { order, venue, courts, tickets, name, mobile, remark } = booking
  const [lng, lat] = placeOf(venue.at)
  const until = order.until && dayOf(minutesAfter(order.until, -1))
  return {
    ...rowOf(booking),
    pay_status: order.paid ? 1 : 0,
    pay_time: order.paid && timeText(order.paid),
    use_time: order.used && timeText(order.used),
    use_endtime: until,
    updatetime: until,
    verification_code: order.number.slice(-8),
    realname: name,
    mobile,
    remark,
    num: tickets?.count ?? 1,
    ticket_title: tickets?.ticket.title,
    cate: courts && { name: courts.kind.sport },
    orderlog: timesOf(booking),
    business: { id: venue.id, title: venue.name, address: venue.address, lat, lng, refund_infor: REFUND_TEXT },
  }
}

/** A page of orders: all, or those in the state whose number is `type`. */
function listed(bookings: Booking[], { type = 'all', page }: Fields) {
  const wanted = bookings.filter(({ order }) => type === 'all' || STATES[stateOf(order)] === type)
  const { data, current_page, total } = paged(wanted.map(rowOf), { page })
  return { data, page: current_page, count: total }
}

const contactOf = ({ realname: name = '', mobile = '', remark = '' }: Fields) => {
  if (!name || !/^1\d{10}$/.test(mobile)) refuse('请填写姓名和手机号')
  return { name, mobile, remark }
}

const ordered = (msg: string, { id, order }: Booking) => say(msg, { order_id: id, order_no: order.number })

interface Asked {
  user: Person
  fields: Fields
}
/** Handlers for orders of courts and of tickets. Each kind of order has its own endpoints. */
const pay = (kind: BookingKind) => (asked: Asked) => ({
  data: payText(bookingWith(kind, asked.user, asked.fields).order),
})
const cancel = (kind: BookingKind) => (asked: Asked) => {
  cancelOrder(bookingWith(kind, asked.user, asked.fields).order)
  return say('取消成功')
}
const writeOff = (kind: BookingKind) => (asked: Asked) => {
  useOrder(bookingWith(kind, asked.user, asked.fields, true).order)
  return say('核销成功')
}
const detail = (kind: BookingKind) => (asked: Asked) => detailOf(seenBy(kind, asked.user, asked.fields))

/** Ordering, paying and using courts and tickets. Some pages recognise success by exactly these messages. */
export default endpoints({
  'POST /addons/ball/order/submit_order2': ({ user, fields }) => {
    const { businessid, cate_id, date = '', list } = fields
    const wanted = { venue: Number(businessid), kind: Number(cate_id), day: date }
    const hours = hoursOf(venueOf(wanted.venue))
    const slots = recordsOf(list).map(({ field, time }) => ({ court: Number(field), hour: hours[Number(time)] ?? -1 }))
    return ordered('成功', bookCourts(user.id, { ...wanted, slots }, contactOf(fields)))
  },
  'POST /addons/ball/order/submit_ticketorder': ({ user, fields }) =>
    ordered('下单成功', buyTickets(user.id, Number(fields.id), Number(fields.num), contactOf(fields))),
  'POST /addons/ball/order/repay': pay('courts'),
  'POST /addons/ball/order/ticketrepay': pay('tickets'),
  'POST /addons/ball/order/cancel_order': cancel('courts'),
  'POST /addons/ball/order/cancel_ticketorder': cancel('tickets'),
  'POST /addons/ball/order/refund_ticket': ({ user, fields }) => {
    refundOrder(bookingWith('tickets', user, fields).order)
    return say('退款成功')
  },

  'POST /addons/ball/user/get_order_list_page': ({ user, fields }) => listed(bookingsOf(user.id), fields),
  'POST /addons/ball/user/order_content': detail('courts'),
  'GET /api/v1/kvra/Ball/ticketOrderdetail': detail('tickets'),
  // The payment page loads a ticket order with POST, other pages with GET.
  'POST /api/v1/kvra/Ball/ticketOrderdetail': detail('tickets'),

  'POST /addons/ball/store/get_store_order_list': ({ user, fields }) => listed(bookingsAt(user.id), fields),
  'POST /addons/ball/store/store_order_content': detail('courts'),
  'POST /addons/ball/store/store_orderlog_used': writeOff('courts'),
  'POST /addons/ball/store/store_ticketorder_used': writeOff('tickets'),
})
