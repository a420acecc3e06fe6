import { request } from '@/platform/http'
import { requestConfig } from '../config'
import { session } from '../session'
import { Refusal } from '../failures'
import { createClient, read, type Call } from './client'

/** How the main server is asked below an address of its own. */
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
 * For samples that a component of the phone sends: whether the servers wanted one. Where they never answered, or not to
 * this session, it fails, and the sample waits.
 */
export function isTaken(data: unknown) {
  try {
    read({ statusCode: 200, header: {}, data }, '', session.vuex_token)
    return true
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    return false
  }
}
