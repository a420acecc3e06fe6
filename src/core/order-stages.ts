import { addon } from './api/addon'
import { ball } from './api/ball'
import { shop } from './api/shop'
import { v1 } from './api/v1'
import { isOfNothing } from './failures'
import { take } from './records'

/** It waits to be paid, it is paid, or nothing comes of it. */
export type OrderStage = 'unpaid' | 'done' | 'over'

interface Kind {
  /** What the servers say, for what can be paid or is; with anything else nothing comes of it. */
  stages: Partial<Record<string, OrderStage>>
  /** Asks the servers how an order stands, by what they know it by. */
  ask(id: string): Promise<{ status: string | number }>
}

const status = '' as string | number
const booked: Kind['stages'] = { 0: 'unpaid', 1: 'done', 2: 'done', 3: 'done' }

const kinds = {
  /** An entry in a match. 1 waits for the draw, 7 has won it. */
  match: {
    stages: { 0: 'unpaid', 1: 'done', 7: 'done' },
    ask: async orderid => take(await addon.orderInfo({ orderid }), { status }),
  },
  /** The same by the older sign-up. */
  project: {
    stages: { created: 'unpaid', paid: 'done' },
    ask: async orderid => take(await addon.order({ orderid }), { status }),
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
    stages: { 1: 'unpaid', 2: 'done', 3: 'done', 4: 'done', 5: 'done', 6: 'done' },
    async ask(id) {
      const { state } = take(await shop.order({ id }), { state: status })
      return { status: state }
    },
  },
  /** Something from the points mall. */
  points: {
    stages: { 0: 'unpaid', 1: 'done', 2: 'done', 3: 'done', 4: 'done', 5: 'done', 6: 'done', 7: 'done' },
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
  /** What a web page sells: nobody can be asked about it. */
  web: { stages: { 0: 'unpaid' }, ask: async () => ({ status: 0 }) },
} satisfies Record<string, Kind>

type OrderKind = keyof typeof kinds

/** What tells an order from all others of the app: `match:2026122400001012`. */
export type OrderName = `${OrderKind}:${string | number}`

export const stageOf = (kind: OrderKind, status: string | number): OrderStage =>
  (kinds[kind] as Kind).stages[status] ?? 'over'

/** Whether the servers can say what came of its payment. */
export const isKnown = (order: OrderName) => !order.startsWith('web:')

export async function askStage(order: OrderName) {
  const [kind, id] = order.split(/:(.*)/s) as [OrderKind, string]
  return stageOf(kind, (await kinds[kind].ask(id)).status)
}

/** What stands behind the newest bill of money that came into the wallet this way; 0 where there is none. */
export async function lastRecharge() {
  try {
    const { data } = take(await shop.bills({ page: 1 }), { data: [{ service_ids: '', type: '' }] })
    return data.find(({ type }) => type === 'recharge')?.service_ids ?? 0
  } catch (error) {
    // Bills that can't be shown now are not none.
    if (!isOfNothing(error)) throw error
    return 0
  }
}
