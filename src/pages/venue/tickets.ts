import { bcmul } from '@/core/decimal'
import { plainSum } from '@/ui/orders/venue-orders'

export interface Ticket {
  id: number
  title: string
  /** As text with two decimals. */
  sale_price: string
  /** Without the reduction; may be empty. */
  price: string
  /** Paid on top, for each. */
  integral: number | string
  remark?: string
}

/** What a number of tickets costs, and the points on top of it. One costs what its text says: 12.50. */
export const totalOf = ({ sale_price, integral }: Pick<Ticket, 'sale_price' | 'integral'>, count: number) => ({
  yuan: count === 1 ? plainSum(sale_price) : bcmul(sale_price, count),
  points: Number(integral) ? `+${bcmul(integral, count)}积分` : '',
})
