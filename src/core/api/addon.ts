import { request } from '@/platform/http'
import { readStorage, writeStorage } from '@/platform/storage'
import { endpointConfig } from '../config'
import { SignInNeeded } from './failures'
import { isRecord } from './records'
import { session, setSession } from '../session/session'
import { createClient, type Call } from './client'

const table = () => import('./addon-table')

const endpoints = (tokenNow: () => string) => createClient(async () => (await table()).addonTable, send, tokenNow)

/** The add-on endpoints of the main server. */
export const addon = endpoints(() => session.vuex_token)

/** The add-on endpoints with the given token instead of the session's, for a sign-in that isn't complete yet. */
export const addonWith = (token: string) => endpoints(() => token)

async function send({ method, path, fields, token }: Call) {
  if (!token && !(await table()).openEndpoints.has(path)) throw new SignInNeeded()
  const response = await request({
    url: endpointConfig.app_url + path,
    method,
    header: {
      token,
      sid: installationId(),
      uid: String(session.vuex_user.id ?? 0),
      'x-requested-with': 'xmlhttprequest',
    },
    data: method === 'POST' ? { ...fields, __token__: session.vuex__token__ } : fields,
  })
  const formToken = formTokenIn(response.data) ?? response.header.__token__
  if (formToken) setSession('vuex__token__', formToken)
  return response
}

function formTokenIn(reply: unknown) {
  const data = isRecord(reply) && isRecord(reply.data) ? reply.data : {}
  return typeof data.__token__ === 'string' ? data.__token__ : undefined
}

/** Returns the random id of this installation of the app. Every request carries it. */
function installationId() {
  const kept = readStorage<string>('session')
  if (kept) return kept
  const made = Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join(
    '',
  )
  writeStorage('session', made)
  return made
}
