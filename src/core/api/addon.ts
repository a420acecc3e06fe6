import { toast } from '@/platform/dialogs'
import { HttpFailure, request } from '@/platform/http'
import { isOnTop, open } from '@/platform/pages'
import { readStorage, writeStorage } from '@/platform/storage'
import { endpointConfig } from '../config'
import { NoReply, type Reply } from '../reply'
import { session, signedIn, vuex } from '../session'
import { addonTable } from './addon-table'

const SIGN_IN = '/pages/new-login/phoneLogin'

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

/** Where pages send their files. */
const uploadPaths = {
  uploadurl: '/api/Common/upload',
  uploadleaveurl: '/addons/match/Combined/leaveImage',
  uploadViourl: '/addons/match/Combined/leaveImages',
  uploadVideo: '/addons/match/Combined/Video',
}

/** `Beside` is what the reply holds outside of its data. */
type AddonCall = <Data = unknown, Beside = unknown>(fields?: object) => Promise<Reply<Data> & Beside>
type AddonApi = { [Name in keyof typeof addonTable]: AddonCall } & typeof uploadPaths

/** The add-on endpoints. A call that is held back or fails rejects quietly: the caller's next lines don't run. */
export const $api = {
  ...Object.fromEntries(
    Object.entries(addonTable).map(([name, row]) => [name, (fields?: object) => send(row, fields)]),
  ),
  ...uploadPaths,
} as AddonApi

async function send(row: string, fields: object = {}) {
  const [method, path] = row.split(' ') as ['GET' | 'POST', string]
  if (!signedIn() && !openEndpoints.has(path)) throw new NoReply(`${path} needs a session`)

  const token = session.vuex_token
  const { statusCode, header, data } = await request<unknown>({
    url: endpointConfig.app_url + path,
    method,
    header: {
      token,
      sid: installation(),
      uid: String(session.vuex_user.id ?? 0),
      'x-requested-with': 'xmlhttprequest',
    },
    data: method === 'POST' ? { ...fields, __token__: session.vuex__token__ } : { ...fields },
  }).catch(reportFailure)

  const reply = isReply(data) ? data : undefined
  const formToken = reply?.data?.__token__ ?? header.__token__
  if (formToken) vuex('vuex__token__', formToken)

  if (reply?.code === 401) endSession(token)
  else if (reply?.code === 403) toast(reply.msg)
  else if (!reply || (statusCode !== 200 && reply.code !== 1 && reply.code !== 0)) {
    toast('网络请求错误！')
    throw new NoReply(`${path} answered ${statusCode}`)
  }
  return reply
}

const isReply = (body: unknown): body is Reply<{ __token__?: string } | null> => typeof body === 'object' && !!body

function reportFailure(failure: unknown): never {
  if (!(failure instanceof HttpFailure)) throw failure
  toast(failure.reason)
  throw new NoReply(failure.errMsg)
}

/** A late answer to an older session leaves the present one alone. */
function endSession(token: string) {
  if (token !== session.vuex_token) return
  vuex('vuex_token', '')
  if (!isOnTop(SIGN_IN)) open(SIGN_IN)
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
