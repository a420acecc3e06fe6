import { request } from '@/platform/http'
import { requestConfig } from '../config'
import { session } from '../session/session'
import { Refusal } from './failures'
import { createClient, parseReply, type Call } from './client'

/** Returns a function that sends calls to the main server. It puts `root` before their paths. */
export const createSender =
  (root: string) =>
  ({ method, isJson, path, fields, token }: Call) =>
    request({
      url: root + path,
      method,
      header: { 'content-type': isJson ? 'application/json' : 'application/x-www-form-urlencoded', token },
      data: fields,
    })

/** The v1 endpoints of the main server. */
export const v1 = createClient(
  async () => (await import('./v1-table')).v1Table,
  createSender(requestConfig.baseUrl),
  () => session.vuex_token,
)

/**
 * Reads from a reply whether the servers accepted a position or a number of steps: false if they refused it. Throws if
 * the session has expired or the reply isn't usable. The position or the steps are then sent again later.
 */
export function isMeasurementAccepted(data: unknown) {
  try {
    parseReply({ statusCode: 200, header: {}, data }, '', session.vuex_token)
    return true
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return false
  }
}
