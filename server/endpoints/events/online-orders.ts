import { endpoints, paged, photoUrl, refuse, say, type Fields } from '../../api'
import { addressesOf } from '../../data/people/addresses'
import { dateText } from '../../data/dates'
import { canWithdraw, entriesOf, signUp, withdrawEntry, type Entry } from '../../data/events/entries'
import { eventOf, WITHDRAWAL_TEXT } from '../../data/events/events'
import { payText, stateOf } from '../../data/shop/orders'
import type { Person } from '../../data/people/people'

const entriesIn = (user: Person) =>
  entriesOf(user.id).filter(({ event, order }) => event.kind === 'online' && order.paid)

const entryWith = (user: Person, { id }: Fields) =>
  entriesIn(user).find(({ order }) => order.id === Number(id)) ?? refuse('订单不存在')

const rowOf = ({ event, group, order }: Entry) => ({
  id: order.id,
  status: { paid: 1, refunded: 2 }[stateOf(order) as string] ?? 0,
  title: event.title,
  startime: dateText(event.start),
  group: group.title,
  address: event.place,
  cover: photoUrl(event.photo),
})

/**
 * Finds a pack in the chosen group, and returns its id. The app may send the id of the same pack in another group, so
 * the pack is found by its title.
 */
function packIn(event: number, group: number, id: number) {
  const { groups } = eventOf(event)
  const wanted = groups.flatMap(({ packs }) => packs).find(pack => pack.id === id)
  return groups.find(({ id }) => id === group)?.packs.find(({ title }) => title === wanted?.title)?.id
}

/** Entering an online marathon, and the order for it. */
export default endpoints({
  'POST /api/om/Match/form': ({ user, fields: { match_id, group_id, package_id, address_id } }) => {
    const { order } = signUp(user.id, {
      event: Number(match_id),
      group: Number(group_id),
      pack: packIn(Number(match_id), Number(group_id), Number(package_id)),
      address: Number(address_id) || undefined,
    })
    return say('报名成功', { data: order.yuan ? payText(order) : '' })
  },
  'POST /api/om/Match/myOrderList': ({ user, fields }) => paged(entriesIn(user).map(rowOf), fields),
  'POST /api/om/Match/myOrderdetail': ({ user, fields }) => {
    const entry = entryWith(user, fields)
    const { event, pack, order } = entry
    const address = addressesOf(user.id).find(({ id }) => id === entry.address)
    return {
      ...rowOf(entry),
      match_title: event.title,
      match_startime: dateText(event.start),
      package: pack?.title,
      is_pay: order.yuan ? 1 : 0,
      retreat_status: canWithdraw(event) ? 1 : 0,
      retreat_time: event.withdrawal ? dateText(event.withdrawal) : '',
      retreat_rule: WITHDRAWAL_TEXT.replace(/<[^>]+>/g, ''),
      address: address
        ? { realname: address.name, mobile: address.mobile, address: address.district + address.address }
        : [],
      order_no: order.number,
      createtime: dateText(order.created),
    }
  },
  'POST /api/om/Match/myOrderRetreat': ({ user, fields }) => {
    withdrawEntry(entryWith(user, fields))
    return say('退赛成功')
  },
})
