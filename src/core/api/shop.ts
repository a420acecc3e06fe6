import { request, type HttpResponse } from '@/platform/http'
import { config } from '../config'
import { session } from '../session/session'
import { createClient, isErrorStatus } from './client'
import { isRecord } from './records'

export const shop = createClient(
  async () => (await import('./shop-table')).shopTable,
  async ({ method, path, fields, token }) =>
    withCode(await request({ url: config.appurl + path, method, header: { token }, data: fields })),
  () => session.vuex_token,
)

/**
 * Converts a reply of the shop into the form that the main server's replies have. The shop sends `success` instead of a
 * code, and only the HTTP status tells that the session has expired. Some of its endpoints reply as the main server
 * does.
 */
export function withCode(response: HttpResponse): HttpResponse {
  const reply = isRecord(response.data) ? response.data : {}
  const code = codeFor(reply, response.statusCode)
  // Without a code, the reply stays as it is: it may be the web page of a hotel's network.
  return code === undefined ? response : { ...response, data: { ...reply, code } }
}

/** The code that the main server would send with this reply. */
function codeFor(reply: Record<string, unknown>, statusCode: number) {
  const code = Number(reply.code)
  const isSuccess = 'success' in reply ? reply.success === true : code === 1 || code === 200
  if (statusCode === 401 && !isSuccess) return 401
  // Broken servers may send a code such as 500, even beside `success: true`.
  if (isErrorStatus(code)) return code
  if (isSuccess) return 1
  return 'success' in reply ? 0 : reply.code
}
