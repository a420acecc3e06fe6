import { endpoints, open, paged, photoUrl, refuse, type Fields } from '../../api'
import { placeOf } from '../../map/ground'
import { metresTo } from '../../map/places'
import { gridOf, reservationAt } from '../../data/places/bookings'
import { clockText, dateText, dayOf, minutesAfter, momentOf, weekdayText } from '../../data/dates'
import { instructors } from '../../data/places/instructors'
import { personOf } from '../../data/people/people'
import { sports } from '../../data/training/sports'
import {
  daysAhead,
  hoursOf,
  venueCategories,
  venueOf,
  venues,
  visitorsOf,
  type TicketType,
  type Venue,
} from '../../data/places/venues'

/** The sports of all venues, the most common first. */
const tags = [...new Set(venues.flatMap(venue => venue.sports))]
  .map((title, at) => ({ id: at + 1, title, count: venues.filter(venue => venue.sports.includes(title)).length }))
  .sort((a, b) => b.count - a.count)

const pictureOf = (sport: string) => sports.find(({ title }) => title === sport)?.picture ?? 'run'
const isPaid = ({ courts, tickets }: Venue) => courts.length + tickets.length > 0

const rowOf = (venue: Venue, fields: Fields) => ({
  id: venue.id,
  cid: venue.category,
  cover: photoUrl(venue.photo),
  title: venue.name,
  distance: metresTo(venue.at, fields),
  address: venue.address,
  tagname: venue.sports.map(title => ({ title })),
  is_ball: Number(venue.courts.length > 0),
  is_ticket: Number(venue.tickets.length > 0),
  book_method: Number(venue.isFree),
  ball_minprice: Math.min(...venue.courts.map(({ price }) => price)),
  isbook: Number(isPaid(venue) || venue.isFree),
})

function found({ keyword = '', cid = '', isbook, isdistance, city, tag, ...place }: Fields) {
  const sport = tags.find(({ id }) => id === Number(tag))?.title
  const rows = venues
    .filter(({ category }) => !Number(cid) || category === Number(cid))
    .filter(({ district }) => !city || district === city)
    .filter(({ sports }) => !sport || sports.includes(sport))
    .filter(({ name, address, sports }) => [name, address, ...sports].some(text => text.includes(keyword)))
    .filter(venue => !isbook || isPaid(venue) || venue.isFree)
    .map(venue => rowOf(venue, place))
  return isdistance ? rows.sort((a, b) => a.distance - b.distance) : rows
}

const ticketOf = ({ id, title, yuan, was, points, remark }: TicketType) => ({
  id,
  title,
  sale_price: yuan.toFixed(2),
  price: was ? was.toFixed(2) : '',
  integral: points,
  remark,
})

const kindOf = (venue: Venue, id?: string) => venue.courts.find(kind => kind.id === Number(id)) ?? refuse('场地不存在')

/** The prices of a sport's courts, for each hour of a day. Closed hours have a row, too, but no start or end. */
function configOf(venue: Venue, cate: string | undefined, day: string) {
  const rows = gridOf(venue, kindOf(venue, cate), day)
  return JSON.stringify({
    money: { whole: rows.map(({ price, taken }) => taken.map(() => price)) },
    time: {
      whole: rows.map(({ hour, isClosed }) =>
        isClosed ? { start_time: '', end_time: '' } : { start_time: clockText(hour), end_time: clockText(hour + 1) },
      ),
    },
  })
}

/** Venues, and what can be booked there. Orders and reservations have files of their own. */
export default endpoints({
  'GET /api/v1/kvra/Ball/list': open(({ fields }) => paged(found(fields), fields)),
  'GET /api/v1/kvra/Ball/clist': open(({ fields }) => paged(venueCategories, fields)),
  'GET /api/v1/kvra/Ball/tagList': open(({ fields }) =>
    paged(
      tags.map(({ id, title }) => ({ id, title, iconurl: photoUrl(`sport-${pictureOf(title)}`) })),
      fields,
    ),
  ),
  'GET /api/v1/kvra/Ball/detail': open(({ user, fields }) => {
    const venue = venueOf(Number(fields.id))
    const [lng, lat] = placeOf(venue.at)
    const { today, now } = visitorsOf(venue)
    return {
      ...rowOf(venue, fields),
      cover: photoUrl(`${venue.photo}-head`),
      b_hours: venue.open,
      tagtitle: venue.sports.map((title, at) => ({ id: at + 1, title })),
      lng,
      lat,
      phone: venue.phone,
      day_visitors_flowrate: today,
      online_visitors_flowrate: now,
      equtitle: venue.equipment.map(title => ({ title })),
      place_cate: venue.courts.map(({ id, sport }) => ({ id, name: sport })),
      lot_book_id: (user && reservationAt(user.id, venue)?.id) ?? 0,
    }
  }),
  'GET /api/v1/kvra/Ball/ticketlist': open(({ fields }) =>
    paged(venueOf(Number(fields.businessid)).tickets.map(ticketOf), fields),
  ),
  'GET /api/v1/kvra/Ball/ticketdetail': open(({ fields }) => {
    const ticket = venues.flatMap(({ tickets }) => tickets).find(({ id }) => id === Number(fields.id))
    return ticketOf(ticket ?? refuse('票券不存在'))
  }),
  'GET /api/v1/kvra/Ball/huodong': open(({ fields }) =>
    paged(
      venueOf(Number(fields.businessid)).activities.map(({ id, title, start, end }) => ({
        id,
        title,
        startime: dateText(start),
        endtime: dateText(end),
      })),
      fields,
    ),
  ),
  'GET /api/v1/kvra/Ball/hddetail': open(({ fields }) => {
    const isWanted = ({ id }: { id: number }) => id === Number(fields.id)
    const venue = venues.find(({ activities }) => activities.some(isWanted)) ?? refuse('活动不存在')
    const { title, start, end, remark } = venue.activities.find(isWanted)!
    const { address, phone } = venue
    return { title, startime: dateText(start), endtime: dateText(end), address, phone, remark }
  }),
  'GET /api/v1/kvra/Ball/getSuspendList': open(({ fields }) => {
    const attached = instructors.filter(
      ({ gym }) => gym?.state === 'attached' && gym.venue.id === Number(fields.business_id),
    )
    return paged(
      attached.map(({ id, person, level, sport }) => ({
        id,
        instructor_id: id,
        head_portrait: personOf(person)?.avatar,
        realname: personOf(person)?.identity?.realname,
        levelsports: [{ title: level }, { title: sport }],
      })),
      fields,
    )
  }),

  'GET /api/v1/kvra/Ball/ballday': open(({ fields }) => {
    const venue = venueOf(Number(fields.id))
    const lastHour = hoursOf(venue).at(-1)! * 60
    const isOver = (day: Date) => minutesAfter(day, lastHour) <= new Date()
    const days = daysAhead().filter(day => !isOver(day))
    return days.map(day => ({
      date: dayOf(day),
      riqi: dayOf(day).slice(5),
      weekdata: weekdayText(day),
      config: configOf(venue, fields.cate_id, dayOf(day)),
    }))
  }),
  'POST /addons/ball/api/get_ball_detail': open(({ fields: { businessid, cate_id, date = '' } }) => {
    const venue = venueOf(Number(businessid))
    if (Number.isNaN(momentOf(date).getTime())) refuse('日期不正确')
    return gridOf(venue, kindOf(venue, cate_id), date).flatMap(({ taken, points }) =>
      taken.map(isTaken => ({ status: Number(isTaken), integral: points })),
    )
  }),
})
