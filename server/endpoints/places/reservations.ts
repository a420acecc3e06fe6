import { renderSVG } from 'uqr'
import { endpoints, paged, refuse, say, replyWithBody, type Fields } from '../../api'
import { doorFor, isOpen, reservationsOf, reserve, type Reservation } from '../../data/places/bookings'
import { personOf } from '../../data/people/people'

const recordOf = (reservation: Reservation) => {
  const { id, person, venue, day, code } = reservation
  return {
    id,
    chart: { title: venue.name, address: venue.address },
    book_date_text: day,
    book_status: Number(isOpen(reservation)),
    code,
    code_img: `data:image/svg+xml,${encodeURIComponent(renderSVG(code))}`,
    auth: { realname: personOf(person)?.identity?.realname },
  }
}

/** These endpoints report success in `status`, not in `code`. */
const success = (data: unknown) => replyWithBody({ status: 1, msg: '', data })

/** Reserving venues that are free of charge, and opening their doors. */
export default endpoints({
  'POST /addons/ball/order/book': ({ user, fields: { businessid, date = '' } }) => {
    reserve(user.id, Number(businessid), date)
    return say('预定成功')
  },
  'GET /api/v1/kvra/book/list': ({ user, fields }) => {
    const { data: rows, total } = paged(reservationsOf(user.id).map(recordOf), fields)
    return success({ rows, total })
  },
  'POST /api/v1/kvra/book/info': ({ user, fields }: { user: { id: number }; fields: Fields }) =>
    success(recordOf(reservationsOf(user.id).find(({ id }) => id === Number(fields.book_id)) ?? refuse('预定不存在'))),

  'GET /api/v1/kvra/book/qrcordOpenDoor': ({ user, fields: { device_id = '' } }) => {
    const { venue, door } = doorFor(user.id, device_id)
    return replyWithBody({ code: 1, msg: { title: venue.name, device_name: door.name }, data: null })
  },
  'GET /api/v1/kvra/book/openDoor': ({ user, fields: { device_id = '' } }) => {
    doorFor(user.id, device_id)
    return say('开门成功')
  },
})
