import { request } from '@/platform/http'
import { requestConfig } from '../config'
import { session } from '../session'
import { createClient } from './client'
import { v1Table } from './v1-table'

/** The v1 endpoints of the main server. */
export const v1 = createClient(
  v1Table,
  ({ method, isJson, path, fields, token }) =>
    request({
      url: requestConfig.baseUrl + path,
      method,
      header: { 'content-type': isJson ? 'application/json' : 'application/x-www-form-urlencoded', token },
      data: fields,
    }),
  () => session.vuex_token,
)
