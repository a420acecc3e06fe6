import { bcmul } from '@/core/values/decimal'
import { plainSum } from '@/ui/orders/venue-orders'

export interface TicketType {
  id: number
  title: string
  /** The price to pay, as text with two decimals. */
  sale_price: string
  /** Price without the reduction; may be empty. */
  price: string
  /** Points to pay on top, for each ticket. */
  integral: number | string
  remark?: string
}

/** Price and points of `count` tickets. The price of a single ticket is the server's text, but without ".00". */
export const totalOf = ({ sale_price, integral }: Pick<TicketType, 'sale_price' | 'integral'>, count: number) => ({
  yuan: count === 1 ? plainSum(sale_price) : bcmul(sale_price, count),
  points: Number(integral) ? `+${bcmul(integral, count)}积分` : '',
})
