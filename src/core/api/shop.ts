import { request } from '@/platform/http'
import { config } from '../config'
import { session } from '../session/session'
import { createClient } from './client'

export const shop = createClient(
  async () => (await import('./shop-table')).shopTable,
  ({ method, path, fields, token }) => request({ url: config.appurl + path, method, header: { token }, data: fields }),
  () => session.vuex_token,
)
