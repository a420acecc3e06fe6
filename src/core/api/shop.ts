import { request } from '@/platform/http'
import { config } from '../config'
import { session } from '../session'
import { createClient } from './client'

/** Every endpoint of the shop. Its yes is the field `success`. */
// prettier-ignore
const shopTable = {
  setup: 'GET /fenwshop/common/init | success',
  release: 'GET /fenwshop/common/update | success',
  uploadTicket: 'GET /fenwshop/common/uploadData | success',
  cart: 'GET /fenwshop/cart/list | success',
  counts: 'POST /fenwshop/user/refresh | success',
  talks: 'GET /fenwshop/chat/list | success',
  talk: 'POST /fenwshop/chat/history to_id page | success',
  shopOf: 'POST /fenwshop/shop/shop id type | success',
  addresses: 'GET /fenwshop/address/getaddress page | success',
  saveAddress: 'POST /fenwshop/address/address data type | success',
  ticketOrderSum: 'POST /v1/kvra/Ball/ticketOrderdetail id | success',
  deleteAddress: 'POST /fenwshop/address/deladdress id | success',
} as const

export const shop = createClient(
  shopTable,
  ({ method, path, fields, token }) => request({ url: config.appurl + path, method, header: { token }, data: fields }),
  () => session.vuex_token,
)
