import { endpointConfig } from '../config'
import { session } from '../session'
import { createClient } from './client'
import { sendTo } from './v1'

/** Orders at venues. These endpoints lie beside those of v1 and are asked in the same way. */
// prettier-ignore
const ballTable = {
  orders: 'POST /addons/ball/user/get_order_list_page type page | any',
  fieldOrder: 'POST /addons/ball/user/order_content id | any',
  cancelFieldOrder: 'POST:json /addons/ball/order/cancel_order id | any',
  cancelTicketOrder: 'POST:json /addons/ball/order/cancel_ticketorder id | any',
  refundTicketOrder: 'POST /addons/ball/order/refund_ticket id',
} as const

export const ball = createClient(ballTable, sendTo(endpointConfig.app_url), () => session.vuex_token)
