import { request } from '@/platform/http'
import { requestConfig } from '../config'
import { session } from '../session'
import { Refusal } from '../failures'
import { createClient, read, type Call } from './client'

/** Returns the function that sends calls to the main server, to paths below `root`. */
export const sendTo =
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
  sendTo(requestConfig.baseUrl),
  () => session.vuex_token,
)

/**
 * Returns whether the servers took a sample of steps or positions, by their reply: false if they refused it. Throws if
 * the reply isn't the servers' own or the session has expired. The sample is then sent again later.
 */
export function isSampleAccepted(data: unknown) {
  try {
    read({ statusCode: 200, header: {}, data }, '', session.vuex_token)
    return true
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return false
  }
}
