import { addon } from './api/addon'
import { ball } from './api/ball'
import { shop } from './api/shop'
import { v1 } from './api/v1'
import { meansEmpty } from './failures'
import { isThere, orBlank, take } from './records'

/**
 * It waits to be paid, it is paid, it was closed before anybody paid it, or its money went back. Of what is over
 * otherwise, the servers say themselves what has become of its money.
 */
export type OrderStage = 'unpaid' | 'done' | 'closed' | 'returned' | 'over'

interface Kind {
  /** What the servers say; with anything else it is over. */
  stages: Partial<Record<string, OrderStage>>
  /** Asks the servers how an order stands, by what they know it by. */
  ask(id: string): Promise<{ status: string | number }>
}

const status = '' as string | number
const booked: Kind['stages'] = { 0: 'unpaid', 1: 'done', 2: 'done', 3: 'done', 4: 'returned', 5: 'closed', 6: 'closed' }

const kinds = {
  /** An entry in a match. 1 waits for the draw, 7 has won it; the older sign-up says the same in other words. */
  entry: {
    stages: {
      ...{ 0: 'unpaid', 1: 'done', 2: 'closed', 4: 'returned', 7: 'done' },
      ...{ created: 'unpaid', paid: 'done', canceled: 'closed', expired: 'closed', refunded: 'returned' },
      ...{ 待支付: 'unpaid', 已报名: 'done', 已取消: 'closed' },
    },
    async ask(orderid) {
      const entry = await orBlank(addon.orderInfo({ orderid }), {})
      return take(isThere(entry) ? entry : await addon.order({ orderid }), { status })
    },
  },
  /** An entry in an online event, which is known by the event alone. */
  online: {
    stages: { 0: 'unpaid', 1: 'done' },
    async ask(match_id) {
      const { user_regstatus } = take(await addon.omMatchDetail({ match_id }), { user_regstatus: status })
      return { status: Number(user_regstatus) }
    },
  },
  field: { stages: booked, ask: async id => take(await ball.fieldOrder({ id }), { status }) },
  ticket: { stages: booked, ask: async id => take(await v1.getTicketOrderdetail({ id }), { status }) },
  shop: {
    stages: { 1: 'unpaid', 2: 'done', 3: 'done', 4: 'done', 5: 'returned', 6: 'done', 7: 'closed' },
    async ask(id) {
      const { state } = take(await shop.order({ id }), { state: status })
      return { status: state }
    },
  },
  /** Something from the points mall. */
  points: {
    stages: {
      '-1': 'closed',
      0: 'unpaid',
      1: 'done',
      2: 'done',
      3: 'done',
      4: 'done',
      5: 'returned',
      6: 'done',
      7: 'done',
    },
    ask: async id => take(await shop.redemption({ id }), { status }),
  },
  /** Money for the wallet, known by the bill of the time before: it is there once another one is the newest. */
  recharge: {
    stages: { 0: 'unpaid', 1: 'done' },
    async ask(last) {
      const newest = await lastRecharge()
      return { status: Number(newest !== 0 && String(newest) !== last) }
    },
  },
} satisfies Record<string, Kind>

/** What tells an order from all others of the app: `entry:2026122400001012`. */
export type OrderName = `${keyof typeof kinds}:${string}`

const kindOf = (order: string) => (kinds as Partial<Record<string, Kind>>)[order.split(':')[0]!]

export const isOrder = (name: string): name is OrderName => !!kindOf(name)

export const stageOf = (order: OrderName, status: string | number) => kindOf(order)?.stages[status] ?? 'over'

/** Whether it waits to be paid or is paid. */
export const isStanding = (stage: OrderStage) => stage === 'unpaid' || stage === 'done'

export const askStage = async (order: OrderName) =>
  stageOf(order, (await kindOf(order)!.ask(order.slice(order.indexOf(':') + 1))).status)

/** What stands behind the newest bill of money that came into the wallet this way; 0 where there is none. */
export async function lastRecharge() {
  try {
    const { data } = take(await shop.bills({ page: 1 }), { data: [{ service_ids: '', type: '' }] })
    return data.find(({ type }) => type === 'recharge')?.service_ids ?? 0
  } catch (error) {
    // Bills that can't be shown now are not none.
    if (!meansEmpty(error)) throw error
    return 0
  }
}
