import type { OrderState } from '@/ui/orders/OrderCard.vue'

const REFUND = '报名费用将在5个工作日内原路退还'

/** By status: how an entry in a race is shown. `note` is only shown on the page of the order. */
export const matchStates: Record<string, OrderState & { note?: string }> = {
  0: { text: '待支付', look: 'hot' },
  1: { text: '待抽签', look: 'sun' },
  2: { text: '已取消' },
  3: { text: '退款中' },
  4: { text: '已退款', look: 'over' },
  5: { text: '退款失败', look: 'hot', note: `${REFUND}，如超时请联系客服。` },
  6: { text: '未中签', look: 'over', note: REFUND },
  7: { text: '已中签', look: 'won' },
  8: { text: '已退赛', look: 'over', note: REFUND },
}

/** By status: how an entry in an online race is shown. `note` is only shown to users who paid. */
export const onlineStates: Record<string, OrderState & { head: string; note?: string }> = {
  0: { text: '订单关闭', look: 'over', head: '订单关闭' },
  1: { text: '报名成功', head: '报名成功' },
  2: { text: '退款成功', look: 'over', head: '已退赛', note: REFUND },
}

/** An entry in a race, in the list of orders. Without `match`, the race has been deleted. */
export interface MatchOrder {
  orderid: string
  status: string | number
  match?: { image: string; title: string; game_start_time_text: string; province: string; city: string }
  batch?: { name: string }
}

export interface OnlineOrder {
  id: number
  status: string | number
  title: string
  startime: string
  group: string
  address: string
  cover: string
}
