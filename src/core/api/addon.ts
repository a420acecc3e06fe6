import { request } from '@/platform/http'
import { readStorage, writeStorage } from '@/platform/storage'
import { endpointConfig } from '../config'
import { SignInNeeded } from '../failures'
import { isRecord } from '../records'
import { session, setSession } from '../session'
import { addonTable } from './addon-table'
import { createClient, type Call } from './client'

/** Asked without a session too. */
export const openEndpoints = new Set([
  '/addons/miniform/common/init',
  '/addons/miniform/login/login',
  '/addons/miniform/login/mobilelogin',
  '/addons/miniform/login/register',
  '/addons/miniform/login/resetpwd',
  '/addons/miniform/login/wxLogin',
  '/addons/miniform/login/appLogin',
  '/addons/miniform/login/getWechatMobile',
  '/addons/third/api/getAuthUrl',
  '/addons/third/api/callback',
  '/addons/third/api/account',
  '/addons/miniform/index/project',
  '/addons/miniform/index/projectInfo',
  '/addons/miniform/ajax/selectpage',
  '/addons/miniform/index/projectUser',
  '/addons/miniform/ems/send',
  '/addons/miniform/sms/send',
  '/addons/miniform/user/getSigned',
  '/addons/miniform/login/aliLogin',
  '/addons/miniform/user/bindingHavePhone',
  '/addons/miniform/index/enlistProject',
  '/addons/miniform/index/projectTime',
  '/addons/miniform/index/projectNumber',
  '/addons/miniform/index/enlistNum',
  '/addons/miniform/Disclaimer/index',
  '/addons/miniform/login/sandEmail',
  '/addons/miniform/login/emailRegister',
  '/addons/miniform/login/mobileCheck',
  '/addons/miniform/user/register',
  '/addons/miniform/login/resetMobilePwd',
  '/addons/miniform/login/wxAppLogin',
  '/addons/miniform/login/qqAppLogin',
  '/addons/miniform/login/phoneLogin',
  '/addons/miniform/login/appleLogin',
  '/addons/miniform/user/index',
  '/addons/miniform/user/bindingPhone',
])

/** The add-on endpoints of the main server. */
export const addon = createClient(addonTable, send, () => session.vuex_token)

async function send({ method, path, fields, token }: Call) {
  if (!token && !openEndpoints.has(path)) throw new SignInNeeded()
  const response = await request({
    url: endpointConfig.app_url + path,
    method,
    header: {
      token,
      sid: installation(),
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

/** Every request of this installation carries the same mark. */
function installation() {
  const kept = readStorage<string>('session')
  if (kept) return kept
  const made = Array.from(crypto.getRandomValues(new Uint8Array(16)), byte => byte.toString(16).padStart(2, '0')).join(
    '',
  )
  writeStorage('session', made)
  return made
}
