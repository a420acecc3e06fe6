import { endpoints, paged, photoUrl, refuse, say, replyWithBody, type Fields } from '../../api'
import { CITY, PROVINCE } from '../../data/city'
import { dateText, unixSeconds } from '../../data/dates'
import { canWithdraw, entriesOf, signUp, withdrawEntry, type Entry } from '../../data/events/entries'
import { WITHDRAWAL_TEXT } from '../../data/events/events'
import { cancelOrder, payText, stateOf, type OrderState } from '../../data/shop/orders'
import { personOf, type Person } from '../../data/people/people'

const STATES: Record<OrderState, number> = {
  unpaid: 0,
  paid: 1,
  used: 7,
  expired: 7,
  cancelled: 2,
  closed: 2,
  refunded: 4,
}

/**
 * The app's number for the state of an entry. Once it is too late to withdraw, every paid entry gets 7: it has won a
 * place in the draw.
 */
function statusOf({ event, order, hasWithdrawn }: Entry) {
  const state = stateOf(order)
  if (state === 'paid' && !canWithdraw(event)) return 7
  return hasWithdrawn ? 8 : STATES[state]
}

const entriesIn = (user: Person) => entriesOf(user.id).filter(({ event }) => event.kind === 'match')

const entryWith = (user: Person, { orderid }: Fields) =>
  entriesIn(user).find(({ order }) => order.number === orderid) ?? refuse('订单不存在')

function rowOf(entry: Entry) {
  const { event, group, pack, order, person } = entry
  const { identity, entrant, nickname, mobile } = personOf(person)!
  return {
    orderid: order.number,
    status: statusOf(entry),
    amount: order.yuan.toFixed(2),
    createtime: unixSeconds(order.created),
    createtime_text: dateText(order.created),
    match: {
      id: event.id,
      title: event.title,
      image: photoUrl(event.photo),
      game_start_time_text: dateText(event.start),
      province: PROVINCE,
      city: CITY,
      retreat_status: event.withdrawal ? 1 : 0,
      retreat_time: event.withdrawal && dateText(event.withdrawal),
      retreat_time_text: event.withdrawal && dateText(event.withdrawal),
      retreat_rule: event.withdrawal && WITHDRAWAL_TEXT,
    },
    batch: { name: group.title },
    material: { title: pack?.title },
    sign_up: { name: entrant?.name ?? identity?.realname ?? nickname, phone: entrant?.phone ?? mobile },
    pay: { method: 'app', paytype: order.yuan ? 2 : 3 },
  }
}

/** Entering a match, and the order for it. */
export default endpoints({
  'POST /addons/match/order/create': ({ user, fields: { match_id, batch_id, material_id } }) => {
    const { order } = signUp(user.id, { event: Number(match_id), group: Number(batch_id), pack: Number(material_id) })
    return say('报名成功', { orderid: order.number })
  },
  'POST /addons/match/order/pay': ({ user, fields }) => {
    const text = payText(entryWith(user, fields).order)
    return fields.paytype === 'wechat' ? JSON.stringify({ package: text }) : text
  },
  'POST /addons/match/order/list': ({ user, fields }) => {
    const { data, total } = paged(entriesIn(user).map(rowOf), fields)
    return { rows: data, total }
  },
  'POST /addons/match/order/info': ({ user, fields }) => {
    const entry = entryWith(user, fields)
    const { created, due } = entry.order
    return replyWithBody({
      code: 1,
      msg: '',
      data: rowOf(entry),
      config: { order_timeout: unixSeconds(due) - unixSeconds(created) },
    })
  },
  'POST /addons/match/order/cancel': ({ user, fields }) => {
    cancelOrder(entryWith(user, fields).order)
    return say('取消成功')
  },
  'POST /addons/match/order/quit': ({ user, fields }) => {
    withdrawEntry(entryWith(user, fields))
    return say('退赛成功')
  },
})
