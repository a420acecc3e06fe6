import { endpointConfig } from '../config'
import { session } from '../session/session'
import { createClient } from './client'
import { createSender } from './v1'

/**
 * Endpoints for bookings at venues, and for the venues' staff. They are called like the v1 endpoints, but have other
 * paths.
 */
// prettier-ignore
const ballTable = {
  orders: 'POST /addons/ball/user/get_order_list_page type page | any',
  fieldOrder: 'POST /addons/ball/user/order_content id | any',
  cancelFieldOrder: 'POST:json /addons/ball/order/cancel_order id | any',
  cancelTicketOrder: 'POST:json /addons/ball/order/cancel_ticketorder id | any',
  refundTicketOrder: 'POST /addons/ball/order/refund_ticket id',
  cells: 'POST /addons/ball/api/get_ball_detail date cate_id businessid | any',
  orderFields: 'POST:json /addons/ball/order/submit_order2 cate_id mobile realname remark businessid list type from date | msg 成功',
  orderTickets: 'POST /addons/ball/order/submit_ticketorder id num mobile realname remark type from',
  reserve: 'POST /addons/ball/order/book businessid date',
  fieldOrderSum: 'POST:json /addons/ball/user/order_content id | any',
  payFieldOrder: 'POST /addons/ball/order/repay id type from | any',
  payTicketOrder: 'POST /addons/ball/order/ticketrepay id type from | any',
  // For the staff of venues
  storeOrders: 'POST /addons/ball/store/get_store_order_list type page | any',
  storeFieldOrder: 'POST /addons/ball/store/store_order_content id | any',
  useFieldOrder: 'POST:json /addons/ball/store/store_orderlog_used id',
  useTicketOrder: 'POST:json /addons/ball/store/store_ticketorder_used id',
} as const

export const ball = createClient(ballTable, createSender(endpointConfig.app_url), () => session.vuex_token)
