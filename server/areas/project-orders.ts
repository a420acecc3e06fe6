import { endpoints, photo, refuse, say, type Fields } from '../frame'
import { CITY } from '../world/city'
import { dateText, seconds } from '../world/dates'
import { entriesOf } from '../world/entries'
import { cancelOrder, payText, stateOf, type OrderState } from '../world/orders'
import type { Person } from '../world/people'

const STATES: Record<OrderState, string> = {
  unpaid: 'created',
  paid: 'paid',
  used: 'paid',
  expired: 'paid',
  cancelled: 'expired',
  closed: 'expired',
  refunded: 'refunded',
}

const entryWith = (user: Person, { orderid }: Fields) =>
  entriesOf(user.id).find(({ order }) => order.number === orderid) ?? refuse('订单不存在')

/** Entries as the older sign-up shows them. */
export default endpoints({
  'POST /addons/miniform/pay/order': ({ user, fields }) => {
    const { event, group, pack, order } = entryWith(user, fields)
    return {
      orderid: order.number,
      project_id: event.id,
      status: STATES[stateOf(order)],
      amount: order.yuan.toFixed(2),
      createtime: seconds(order.created),
      project: {
        images: photo(event.photo),
        title: event.title,
        ps_name: group.title,
        m_name: pack?.title,
        project_city: CITY,
        acitivity_start_time: dateText(event.start),
        match_out_time: dateText(event.withdrawal ?? event.signUp.to),
      },
      players: {
        mp_name: user.entrant?.name ?? user.identity?.realname ?? user.nickname,
        mp_phone: user.entrant?.phone ?? user.mobile,
      },
    }
  },
  'POST /addons/miniform/pay/pay': ({ user, fields }) => payText(entryWith(user, fields).order),
  'POST /addons/miniform/pay/cancel_pay': ({ user, fields }) => {
    cancelOrder(entryWith(user, fields).order)
    return say('取消成功')
  },
})
