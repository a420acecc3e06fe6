import { ball } from '@/core/api/ball'
import { bcadd, bcmul, type Decimal } from '@/core/values/decimal'
import { newest, parseList } from '@/core/api/records'
import { comparableNumbers, isSameMoment } from '@/ui/days/compare'
import { isCourtOrder, type VenueOrder } from '@/ui/orders/venue-orders'
import type { ChosenCell } from './grid'

/** An order that was placed, as the payment page needs it. */
export interface PlacedOrder {
  order_id: number
  order_no: string
}

export async function unpaidOrders() {
  const unpaid = await ball.orders<{ data?: VenueOrder[] } | null>({ type: 0, page: 1 })
  return parseList(unpaid?.data ?? [])
}

/** Finds the order of an earlier try whose reply got lost: the newest unpaid order that `isSame` accepts. */
export async function findPlacedOrder(isSame: (order: VenueOrder) => boolean): Promise<PlacedOrder | undefined> {
  const found = newest(await unpaidOrders(), isSame)
  return found && { order_id: found.id, order_no: found.order_no }
}

/** Whether an order is for exactly these courts and times on this day. */
export function isForCourts({ date, dateinfo }: VenueOrder, day: string, cells: ChosenCell[]) {
  const booked = parseList(dateinfo)
    .map(({ time, info }) => comparableNumbers(`${time} ${info}`))
    .sort()
  const wanted = cells.map(({ time, field }) => comparableNumbers(`${time.startTime} ${time.endTime} ${field}`)).sort()
  return isSameMoment(date, day) && booked.join(';') === wanted.join(';')
}

/** Whether an order is for exactly this number of these tickets. */
export const isForTickets = (order: VenueOrder, title: string, price: Decimal, count: number) =>
  !isCourtOrder(order) && order.title === title && Number(order.total) === bcmul(price, count)

export const sumOf = (values: Decimal[]) => values.reduce<number>((sum, value) => bcadd(sum, value || 0), 0)

/**
 * The chosen courts and times as the servers expect them: `field` is the court's index, and each `price` is the sum of
 * the whole order.
 */
export const itemsOf = (cells: ChosenCell[], total: number) =>
  cells.map(({ field, index }) => ({
    field: parseInt(field) - 1,
    price: total,
    type: 'whole',
    selectType: 'self',
    index: '0',
    time: index,
  }))
