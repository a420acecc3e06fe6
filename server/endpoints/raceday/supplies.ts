import { endpoints, refuse, say, type EndpointCall } from '../../api'
import { unixSeconds } from '../../data/dates'
import { realNameOf } from '../../data/people/people'
import { dutyAt } from '../../data/raceday/staff'
import { materials } from '../../data/raceday/stock'
import {
  isOnGoodsTeam,
  orderSupplies,
  ordersAt,
  receiveSupplies,
  revokeOrder,
  revokeUse,
  supplyPoints,
  supplyOf,
  reportSupplyUse,
  usedSuppliesAt,
  type SupplyOrder,
  type Supply,
} from '../../data/raceday/supplies'

const categories = [...new Set(materials.map(({ category }) => category))].map((title, at) => ({ id: at + 1, title }))

/** Returns the race whose supplies the user manages, and refuses anybody else. */
function eventIn({ user, fields }: Pick<EndpointCall, 'user' | 'fields'>) {
  const { event } = dutyAt(user.id, fields.match_id)
  return isOnGoodsTeam(user.id, event) ? event : refuse('只有物资组可以管理补给')
}

const suppliesAt = (site?: string) =>
  supplyPoints.find(({ id }) => id === Number(site))?.supplies ?? refuse('点位不存在')

const named = ({ site, material }: Supply) => ({
  s_title: site.title,
  c_title: material.category,
  l_title: material.title,
  specs: material.specs,
  unit: material.unit,
})

const STATUS: Record<SupplyOrder['state'], number> = {
  asked: 0,
  granted: 1,
  refused: 2,
  revoked: 3,
  received: 4,
  returned: 5,
}

function wanted(call: Pick<EndpointCall, 'user' | 'fields'>, site: string | undefined, remarks?: string) {
  const event = eventIn(call)
  if (!site) refuse('请扫描点位二维码')
  const supply = supplyOf(call.fields.list_id)
  if (supply.site.event !== event || supply.site.id !== Number(site)) refuse('这个点位没有这种物资')
  return { person: call.user.id, supply, count: call.fields.number ?? '', remarks }
}

/** Supplies that are used at the supply points of a race, and orders for more. */
export default endpoints({
  'POST /addons/match/spot_repair/spotCategory': ({ fields }) => {
    const there = new Set(suppliesAt(fields.repair_id).map(({ material }) => material.category))
    return categories.filter(({ title }) => there.has(title))
  },
  'POST /addons/match/spot_repair/spotMaterial': ({ fields }) => {
    const category = categories.find(({ id }) => id === Number(fields.category_id))?.title
    return suppliesAt(fields.repair_id)
      .filter(({ material }) => material.category === category)
      .map(({ id, material }) => ({ id, title: material.title }))
  },
  'POST /addons/match/spot_repair/materialDetails': ({ fields }) => {
    const { specs, unit } = supplyOf(fields.list_id).material
    return { specs, unit }
  },

  'POST /addons/match/spot_repair/consumeLog': call => {
    reportSupplyUse(wanted(call, call.fields.spot_id, call.fields.content))
    return say('上报成功')
  },
  'POST /addons/match/spot_repair/getConsumeLog': call =>
    usedSuppliesAt(eventIn(call)).map(({ id, supply, count, time, isRevoked }) => ({
      id,
      ...named(supply),
      number: count,
      createtime: unixSeconds(time),
      status: isRevoked ? '2' : '1',
    })),
  'GET /addons/match/spot_repair/delConsumeLog': ({ user, fields }) => {
    revokeUse(user.id, Number(fields.spot_log_id))
    return say('撤销成功')
  },

  'POST /addons/match/spot_repair/MaterialApplyAdd': call => {
    orderSupplies(wanted(call, call.fields.site_id, call.fields.apply_remarks))
    return say('申请已提交')
  },
  'GET /addons/match/spot_repair/getMaterialApplyList': call =>
    ordersAt(eventIn(call)).map(({ id, supply, person, count, time, state }) => ({
      id,
      apply_people: realNameOf(person),
      apply_time: unixSeconds(time),
      ...named(supply),
      number: count,
      status: STATUS[state],
    })),
  'POST /addons/match/spot_repair/MaterialStatus': ({ user, fields }) => {
    const isTaken = fields.status === '1'
    receiveSupplies(user.id, Number(fields.apply_id), isTaken)
    return say(isTaken ? '签收成功' : '已拒收')
  },
  'GET /addons/match/spot_repair/materialAppleDel': ({ user, fields }) => {
    revokeOrder(user.id, Number(fields.apply_id))
    return say('撤销成功')
  },
})
