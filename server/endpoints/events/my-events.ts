import { endpoints, paged, photoUrl } from '../../api'
import { CITY } from '../../data/city'
import { dateText } from '../../data/dates'
import { entriesOf, entryOf, isEntered } from '../../data/events/entries'
import { events, signUpStateOf, stateOfEvent, type CityEvent } from '../../data/events/events'
import { likersOf } from '../../data/events/match-comments'
import { stateOf } from '../../data/shop/orders'
import { stateTextOf } from './matches'

const DAY_MS = 86_400_000
const SIGN_UPS = {
  unpaid: '待支付',
  paid: '已报名',
  used: '已报名',
  expired: '已报名',
  cancelled: '已取消',
  closed: '已取消',
  refunded: '已退款',
}

const numberOf = { coming: 1, open: 2, running: 2, over: 3 }

const cardOf = (event: CityEvent) => ({
  images: photoUrl(event.photo),
  title: event.title,
  acitivity_start_time: dateText(event.start),
  project_city: CITY,
})

/** The activities of the city's sports bureau. `act_type` tells the app which page opens. */
const activities = () =>
  events.flatMap(event => {
    const { id, kind, title, start, signUp, volunteers, meeting } = event
    const row = {
      id,
      title,
      cover: photoUrl(`${event.photo}-wide`),
      start_time: dateText(start),
      sp_stime: dateText(signUp.from),
      sp_etime: dateText(signUp.to),
      sp_status: numberOf[signUpStateOf(event)],
      act_status: numberOf[stateOfEvent(event)],
    }
    if (kind === 'meeting') return [{ ...row, act_type: 1, switch: Number(!!meeting?.password) }]
    if (kind === 'online') return [{ ...row, act_type: 3 }]
    const address = '/pages/sportsmeeting/customActivities/index'
    if (kind === 'clockIn') return [{ ...row, act_type: 4, app_jump_url: address }]
    if (!volunteers) return []
    const { id: call, until } = volunteers
    return [{ ...row, id: call, title: `${title}志愿者招募`, sp_etime: dateText(until), act_type: 2 }]
  })

/** The city's activities other than matches, and the events that the user has entered or liked. */
export default endpoints({
  'POST /api/activity/index/hostUnit': () => [{ id: 1, title: `${CITY}体育局` }],
  'POST /api/activity/index/list': ({ fields }) => paged(activities(), fields),

  'POST /api/om/Match/mymatch': ({ user, fields }) => {
    const wanted = { 1: 'coming', 2: 'running', 3: 'over' }[fields.type ?? '2']
    const mine = events.filter(
      event =>
        event.kind === 'online' &&
        stateOfEvent(event) === wanted &&
        // An event that the user hasn't entered is only listed while it runs.
        (isEntered(user.id, event.id) || wanted === 'running'),
    )
    const rows = mine.map(event => ({
      id: event.id,
      cover: photoUrl(`${event.photo}-wide`),
      title: event.title,
      matchtype: numberOf[stateOfEvent(event)],
      days: Math.max(0, Math.floor((event.end.getTime() - Date.now()) / DAY_MS)),
      user_regstatus: Number(isEntered(user.id, event.id)),
      user_finsih: Number(entryOf(user.id, event.id)?.result?.isFinished ?? false),
      match_status: numberOf[stateOfEvent(event)] - 1,
      reg_status: 1,
    }))
    return paged(rows, fields)
  },
  'GET /addons/miniform/index/mySignUp': ({ user }) =>
    entriesOf(user.id)
      .filter(({ event }) => event.kind === 'match')
      .map(({ event, group, order }) => ({
        ...cardOf(event),
        orderid: order.number,
        ps_name: group.title,
        status: SIGN_UPS[stateOf(order)],
      })),
  'GET /addons/miniform/myCollection/myCollection': ({ user }) =>
    events
      .filter(event => event.kind === 'match' && likersOf(event).has(user.id))
      .map(event => ({ ...cardOf(event), status: stateTextOf(event) })),
})
