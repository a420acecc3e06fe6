import { endpoints, open, paged, photoUrl, refuse, say, replyWithBody, type Fields } from '../../api'
import { CITY } from '../../data/city'
import { dateText, unixSeconds } from '../../data/dates'
import { entriesOf, signUp, withdrawEntry, type Entry } from '../../data/events/entries'
import { eventOf } from '../../data/events/events'
import { cancelOrder, payText, stateOf, type OrderState } from '../../data/shop/orders'
import type { Person } from '../../data/people/people'
import { addPlayer, playersOf } from '../../data/people/players'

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

const COUNTRIES = ['中国大陆', '中国香港', '中国澳门', '中国台湾', '新加坡', '日本', '韩国', '英国', '法国', '美国']

const DECLARATION =
  '本人身体健康，已了解比赛路线和规则，自愿参加并对自己的安全负责。\n\n本人同意组委会为办理保险、计时和救援使用报名信息。'

function orderRecord({ event, group, pack, order, player }: Entry, user: Person) {
  return {
    orderid: order.number,
    project_id: event.id,
    status: STATES[stateOf(order)],
    amount: order.yuan.toFixed(2),
    createtime: unixSeconds(order.created),
    project: {
      images: photoUrl(event.photo),
      title: event.title,
      ps_name: group.title,
      m_name: pack?.title,
      project_city: CITY,
      acitivity_start_time: dateText(event.start),
      match_out_time: dateText(event.withdrawal ?? event.signUp.to),
    },
    players: {
      mp_name: player?.name ?? user.entrant?.name ?? user.identity?.realname ?? user.nickname,
      mp_phone: player?.phone ?? user.entrant?.phone ?? user.mobile,
    },
  }
}

const entryById = (user: Person, { id }: Fields) =>
  entriesOf(user.id).find(entry => entry.id === Number(id)) ?? refuse('报名不存在')

/** Endpoints of the older sign-up pages, which have their own format for entries. */
export default endpoints({
  'GET /addons/miniform/District/getCountry': () =>
    replyWithBody(COUNTRIES.map((label, at) => ({ value: at + 1, label }))),
  'GET /addons/miniform/Disclaimer/index': open(() => ({ content: DECLARATION })),
  'POST /addons/miniform/Players/index': ({ user }) =>
    playersOf(user.id).map(({ id, name }) => ({ mp_id: id, mp_name: name })),
  'POST /addons/miniform/Players/add': ({ user, fields: { mp_name = '', mp_phone = '' } }) => {
    addPlayer({ person: user.id, name: mp_name, phone: mp_phone })
    return say('添加成功')
  },
  'GET /addons/miniform/pay/goodsDetails': ({ fields: { project_id, ps_id, m_id } }) => {
    const event = eventOf(Number(project_id))
    const group = event.groups.find(({ id }) => id === Number(ps_id)) ?? refuse('组别不存在')
    const pack = group.packs.find(({ id }) => id === Number(m_id)) ?? refuse('物资包不存在')
    return replyWithBody({
      image: photoUrl(event.photo),
      ps_name: group.title,
      m_name: pack.title,
      acitivity_start_time: dateText(event.start),
      match_out_time: dateText(event.withdrawal ?? event.signUp.to),
      match_out_money: '0%',
      price: pack.yuan.toFixed(2),
    })
  },
  'POST /addons/miniform/index/postForm': ({ user, fields }) => {
    const { project_id, mPlayers_id, project_specific_id, m_id } = fields
    const player = playersOf(user.id).find(({ id }) => id === Number(mPlayers_id)) ?? refuse('请选择参赛选手')
    const wanted = { event: Number(project_id), group: Number(project_specific_id), pack: Number(m_id), player }
    return say('报名成功', { orderid: signUp(user.id, wanted).order.number })
  },

  'POST /addons/miniform/pay/order': ({ user, fields }) => orderRecord(entryWith(user, fields), user),
  'POST /addons/miniform/pay/pay': ({ user, fields }) => {
    const text = payText(entryWith(user, fields).order)
    return fields.paytype === 'wechat' ? JSON.stringify({ package: text }) : text
  },
  'POST /addons/miniform/pay/cancel_pay': ({ user, fields }) => {
    cancelOrder(entryWith(user, fields).order)
    return say('取消成功')
  },

  'GET /addons/miniform/index/myProject': ({ user, fields }) => {
    const entered = entriesOf(user.id).filter(({ event }) => event.kind === 'match')
    const rows = entered.map(entry => {
      const order = orderRecord(entry, user)
      const { status, project } = order
      return { id: entry.id, status, is_signin: Number(!!entry.hasCheckedIn), project, order }
    })
    return paged(rows, fields)
  },
  'POST /addons/miniform/index/cancel': ({ user, fields }) => {
    const entry = entryById(user, fields)
    if (stateOf(entry.order) === 'unpaid') cancelOrder(entry.order)
    else withdrawEntry(entry)
    return say('取消成功')
  },
  'POST /addons/miniform/index/signin': ({ user, fields }) => {
    const entry = entryById(user, fields)
    if (stateOf(entry.order) !== 'paid') refuse('报名未完成，不能签到')
    entry.hasCheckedIn = true
    return say('签到成功')
  },
})
