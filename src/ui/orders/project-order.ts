import { addon } from '@/core/api/addon'
import { isActiveStage, stageOf } from '@/core/orders/order-stages'
import { parseList, parseRecord } from '@/core/api/records'

const projectBlank = {
  images: '',
  title: '',
  ps_name: '',
  m_name: '',
  project_city: '',
  acitivity_start_time: '',
  match_out_time: '',
}

/** The app has two ways to sign up for a race. This is the order for an entry of the older one. */
export const projectOrderBlank = {
  /** "created", "paid", "expired" or "refunded". */
  status: '',
  amount: '',
  /** In seconds. */
  createtime: 0,
  project: projectBlank,
  players: { mp_name: '', mp_phone: '' },
}

/** By status: what the page of an order shows once the order no longer waits to be paid. */
export const projectStates: Record<string, { text: string; note?: string; picture?: string }> = {
  expired: { text: '已取消', picture: '/static/sign/cancel.png' },
  paid: { text: '报名成功，待抽奖', note: '等待抽签，若未中签将退还所有费用' },
  refunded: { text: '已退款', picture: '/static/sign/moneyback.png' },
}

export const fetchProjectOrder = async (fields: { id?: string; orderid: string }) =>
  parseRecord(await addon.order(fields), projectOrderBlank)

/** Returns the number of a valid order for this player, with a group and a pack of these names. */
export async function findProjectOrderNumber(player: string, group: string, pack: string) {
  const signUps = parseList(await addon.mySignUp<{ orderid: string; ps_name?: string }[]>())
  for (const { orderid, ps_name = group } of signUps) {
    if (ps_name !== group) continue
    const { status, project, players } = await fetchProjectOrder({ orderid })
    if (isActiveStage(stageOf(`entry:${orderid}`, status)) && players.mp_name === player && project.m_name === pack)
      return orderid
  }
  return undefined
}
