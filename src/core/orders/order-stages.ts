import { addon } from '../api/addon'
import { ball } from '../api/ball'
import { shop } from '../api/shop'
import { v1 } from '../api/v1'
import { meansEmpty } from '../api/failures'
import { isThere, blankIfRefused, parseRecord } from '../api/records'

/**
 * Stage of an order: it waits to be paid, is paid, was closed before it was paid, or was refunded. `over` is any other
 * end: only the servers' text tells what has become of the money.
 */
export type OrderStage = 'unpaid' | 'done' | 'closed' | 'returned' | 'over'

interface Kind {
  /** By the status that the servers send: the stage that it stands for. Any other status means `over`. */
  stages: Partial<Record<string, OrderStage>>
  /** Loads the status of an order of this kind by its id. */
  ask(id: string): Promise<{ status: string | number }>
}

const status = '' as string | number
const BOOKING_STAGES: Kind['stages'] = {
  0: 'unpaid',
  1: 'done',
  2: 'done',
  3: 'done',
  4: 'returned',
  5: 'closed',
  6: 'closed',
}

const kinds = {
  /**
   * An entry in a match. Status 1 means that it waits for the draw, 7 that it was drawn. The older sign-up sends words
   * instead of these numbers.
   */
  entry: {
    stages: {
      ...{ 0: 'unpaid', 1: 'done', 2: 'closed', 4: 'returned', 7: 'done' },
      ...{ created: 'unpaid', paid: 'done', canceled: 'closed', expired: 'closed', refunded: 'returned' },
      ...{ 待支付: 'unpaid', 已报名: 'done', 已取消: 'closed' },
    },
    async ask(orderid) {
      const entry = await blankIfRefused(addon.orderInfo({ orderid }), {})
      return parseRecord(isThere(entry) ? entry : await addon.order({ orderid }), { status })
    },
  },
  /** An entry in an online event, identified by the id of the event. */
  online: {
    stages: { 0: 'unpaid', 1: 'done' },
    async ask(match_id) {
      const { user_regstatus } = parseRecord(await addon.omMatchDetail({ match_id }), { user_regstatus: status })
      return { status: Number(user_regstatus) }
    },
  },
  field: { stages: BOOKING_STAGES, ask: async id => parseRecord(await ball.fieldOrder({ id }), { status }) },
  ticket: { stages: BOOKING_STAGES, ask: async id => parseRecord(await v1.getTicketOrderdetail({ id }), { status }) },
  shop: {
    stages: { 1: 'unpaid', 2: 'done', 3: 'done', 4: 'done', 5: 'returned', 6: 'done', 7: 'closed' },
    async ask(id) {
      const { state } = parseRecord(await shop.order({ id }), { state: status })
      return { status: state }
    },
  },
  /** An order from the points mall. */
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
    ask: async id => parseRecord(await shop.redemption({ id }), { status }),
  },
  /**
   * A top-up of the wallet, identified by the id of the previous top-up. The money has arrived once there is a newer
   * one.
   */
  recharge: {
    stages: { 0: 'unpaid', 1: 'done' },
    async ask(last) {
      const newest = await fetchLastRechargeId()
      return { status: Number(newest !== 0 && String(newest) !== last) }
    },
  },
} satisfies Record<string, Kind>

/** Identifies an order among all kinds of orders: `entry:2026122400001012`. */
export type OrderName = `${keyof typeof kinds}:${string}`

const kindOf = (order: string) => (kinds as Partial<Record<string, Kind>>)[order.split(':')[0]!]

export const isOrderName = (name: string): name is OrderName => !!kindOf(name)

export const stageOf = (order: OrderName, status: string | number) => kindOf(order)?.stages[status] ?? 'over'

/** Whether an order waits to be paid or is paid. */
export const isActiveStage = (stage: OrderStage) => stage === 'unpaid' || stage === 'done'

export const fetchOrderStage = async (order: OrderName) =>
  stageOf(order, (await kindOf(order)!.ask(order.slice(order.indexOf(':') + 1))).status)

/** Id of the newest top-up of the wallet among the latest bills; 0 if there is none. */
export async function fetchLastRechargeId() {
  try {
    const { data } = parseRecord(await shop.bills({ page: 1 }), { data: [{ service_ids: '', type: '' }] })
    return data.find(({ type }) => type === 'recharge')?.service_ids ?? 0
  } catch (error) {
    // Only some refusals mean that there are no bills. Any other is thrown.
    if (!meansEmpty(error)) throw error
    return 0
  }
}
