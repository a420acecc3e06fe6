import type { HttpResponse } from '@/platform/http'
import { HttpFailure } from '@/platform/http'
import { endSession } from '../session/auth-guard'
import { Refusal, SignInNeeded } from './failures'
import { isRecord, convertIdsToNumbers } from './records'
import { waitIfHeld } from './held'

/** A reply of the servers. Some endpoints send the code as text. */
export interface Reply<Data = unknown> {
  code: number | string
  /** Message for the user. */
  msg: string
  data: Data
}

/** One page of a list. */
export interface Paged<Row> {
  data: Row[]
  total: number
  current_page: number
  last_page: number
}

/**
 * Each row of a table describes an endpoint: its method, its path and the names of its fields. "..." lets the caller
 * send any fields. After " | " follows which reply is a success. By default, it is one with the code 1. Examples:
 *
 *     'POST v1/Information/send receiver_id content | msg 发送成功'    this text in `msg`
 *     'GET v1/kvra/book/list page | status'                          the number 1 in `status`
 *     'GET v1/kvra/book/openDoor device_id | number'                 the code 1 as a number, not as text
 *     'POST om/Cert/mycert match_id | any'                           no code, or any but 0 and 400 to 599
 *     'GET miniform/District/getCountry | bare'                      the data alone, without a code
 *     'POST v2/Outdoor/saveRun coordinate | also -1'                 the code 1 or -1
 *     'GET fenwshop/common/init | success'                           true in `success`
 */
type RequestOf<Row extends string> = Row extends `${infer Before} | ${string}` ? Before : Row
type FieldNamesOf<Row extends string> = Row extends `${string} ${string} ${infer Names}` ? Names : never
type NameIn<Names extends string> = Names extends `${infer Name} ${infer Rest}` ? Name | NameIn<Rest> : Names
type Value = string | number | boolean | object | null | undefined
type FieldsOf<Names extends string> = [Names] extends ['...'] ? object : { [Name in NameIn<Names>]?: Value }

interface Endpoint<Fields> {
  /**
   * Returns the data of the reply. Throws `Refusal` if the servers refuse, `SignInNeeded` if the session is missing or
   * has expired, and `HttpFailure` if no usable reply comes.
   */
  <Data = unknown>(fields?: Fields): Promise<Data>
  /** Sends the same request, but returns the whole reply: with the message, and with fields beside `data`. */
  reply<Data = unknown, Beside = unknown>(fields?: Fields): Promise<Reply<Data> & Beside>
}
export type Client<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends string
    ? Endpoint<FieldsOf<FieldNamesOf<RequestOf<Table[Name]>>>>
    : never
}

export interface Call {
  method: 'GET' | 'POST'
  isJson: boolean
  path: string
  fields: Record<string, unknown>
  /** Token of the session with which the call is sent. */
  token: string
}

/**
 * Returns a client with a function for each row of a table. `send` makes the request. To draw the first page sooner, a
 * long table is passed as a function that loads it at the first call.
 */
export function createClient<const Table extends Record<string, string>>(
  table: Table | (() => Promise<Table>),
  send: (call: Call) => Promise<HttpResponse>,
  tokenNow: () => string,
) {
  const rows = async () => (typeof table === 'function' ? table().catch(failed) : table)

  const endpoint = (name: string) => {
    const reply = async (fields: Call['fields'] = {}) => {
      const token = tokenNow()
      const sent = await waitIfHeld(name, fields)
      const [asked, yes = ''] = (await rows())[name].split(' | ')
      const [verb, path] = asked.split(' ')
      const [method, isJson] = verb.split(':') as ['GET' | 'POST', string?]
      return parseReply(await send({ method, isJson: !!isJson, path, fields: sent, token }), yes, token)
    }
    return Object.assign(async (fields?: Call['fields']) => (await reply(fields)).data, { reply })
  }

  const made: Partial<Record<string, ReturnType<typeof endpoint>>> = {}
  return new Proxy(made, { get: (_, name: string) => (made[name] ??= endpoint(name)) }) as unknown as Client<Table>
}

const failed = () => {
  throw new HttpFailure('request:fail 网络连接失败')
}

/**
 * Codes that the servers themselves put into replies, with any HTTP status: 1 success, 0 refusal, 401 no session, 403
 * no permission.
 */
const OWN_CODES = [1, 0, 401, 403]
/**
 * HTTP status for a file that is too large. This counts as a refusal, even if a proxy sends the reply: a retry would
 * fail, too.
 */
const TOO_LARGE_STATUS = 413
/** Whether the code in a reply is an HTTP error status, such as 500. The servers' own codes 401 and 403 don't count. */
const isFault = (code: number) => code >= 400 && code < 600 && !OWN_CODES.includes(code)
/** Whether a message says that the servers are busy or out of order. This is no refusal: the request can be retried. */
const isBusyMessage = (words: unknown) =>
  /繁忙|频繁|开小差|(系统|服务器|网络)(忙|异常|错误|维护|超时)|稍[后候][再重]试/.test(String(words))

/**
 * Returns a successful reply. Throws `SignInNeeded` if there is no valid session, `Refusal` if the servers refuse, and
 * `HttpFailure` for all else: the sign-in page of a hotel's network, for example, or a reply of busy or broken servers.
 * After an `HttpFailure`, the request may have had an effect or not, so callers keep what they sent.
 */
export function parseReply({ statusCode, data: reply }: HttpResponse, yes = '', token = ''): Partial<Reply> {
  convertIdsToNumbers(reply)
  const code = isRecord(reply) ? Number(reply.code ?? NaN) : NaN
  const isShop = yes === 'success'
  if (yes === 'bare' && statusCode < 400 && (Array.isArray(reply) || (isRecord(reply) && !('code' in reply))))
    return { data: reply }
  // Replies of the shop have no code: only their HTTP status tells that the session has expired.
  if (code === 401 || (isShop && statusCode === 401 && !(isRecord(reply) && isYes(reply, code, yes)))) {
    endSession(token)
    throw new SignInNeeded()
  }
  if (statusCode === TOO_LARGE_STATUS) throw new Refusal('文件太大，没有传上去')

  const msg = isRecord(reply) && typeof reply.msg === 'string' ? reply.msg : ''
  const isTheirs = isRecord(reply) && ((isShop && 'success' in reply) || OWN_CODES.includes(code))
  const isBroken = statusCode >= 500 || statusCode === 429 || (statusCode >= 400 && !isTheirs) || isFault(code)
  if (isRecord(reply) && !isBroken) {
    if (isYes(reply, code, yes)) return reply
    if (!isBusyMessage(msg)) throw new Refusal(msg, reply.data)
  }
  throw new HttpFailure(`request:fail ${msg || '网络请求错误！'}`, isBroken ? '' : msg)
}

function isYes(reply: Record<string, unknown>, code: number, yes: string) {
  const [kind, words] = yes.split(/ (.*)/s)
  if (kind === 'msg') return reply.msg === words
  if (kind === 'status') return Number(reply.status) === 1
  if (kind === 'number') return reply.code === 1
  // Some of the shop's endpoints reply as the main server does: with a code, and without the field `success`.
  if (kind === 'success') return 'success' in reply ? reply.success === true : code === 1 || code === 200
  if (code === 1) return true
  const isOther = kind === 'also' ? code === Number(words) : kind === 'any' && !OWN_CODES.includes(code)
  return isOther && !isBusyMessage(reply.msg)
}
