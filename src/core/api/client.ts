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
      const [asked, successRule] = (await rows())[name].split(' | ')
      const [verb, path] = asked.split(' ')
      const [method, isJson] = verb.split(':') as ['GET' | 'POST', string?]
      return parseReply(await send({ method, isJson: !!isJson, path, fields: sent, token }), successRule, token)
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

/**
 * Returns a successful reply. Throws `SignInNeeded` if there is no valid session, `Refusal` if the servers refuse, and
 * `HttpFailure` for all else: the sign-in page of a hotel's network, for example, or a reply of busy or broken servers.
 * After an `HttpFailure`, the request may have had an effect or not, so callers keep what they sent.
 *
 * `successRule` says which reply is a success, as in the tables of endpoints.
 */
export function parseReply({ statusCode, data }: HttpResponse, successRule = '', token = ''): Partial<Reply> {
  convertIdsToNumbers(data)
  if (successRule === 'bare' && statusCode < 400 && isBare(data)) return { data }

  const reply = isRecord(data) ? data : {}
  const code = codeIn(reply)
  if (code === 401) {
    endSession(token)
    throw new SignInNeeded()
  }
  if (statusCode === TOO_LARGE_STATUS) throw new Refusal('文件太大，没有传上去')

  const msg = typeof reply.msg === 'string' ? reply.msg : ''
  if (!isRecord(data) || isFault(statusCode, code)) throw new HttpFailure(`request:fail ${msg || '网络请求错误！'}`, '')
  if (isSuccess(reply, successRule)) return reply
  if (isBusy(msg)) throw new HttpFailure(`request:fail ${msg}`, msg)
  throw new Refusal(msg, reply.data)
}

const codeIn = (reply: Record<string, unknown>) => Number(reply.code ?? NaN)

/** Whether a reply is nothing but data, without a code. */
const isBare = (data: unknown) => Array.isArray(data) || (isRecord(data) && !('code' in data))

/** Whether a code in a reply is an HTTP error status, such as 500. The HTTP status itself may be 200 then. */
export const isErrorStatus = (code: number) => code >= 400 && code < 600

/**
 * Whether a reply comes from overloaded or broken servers, or from a proxy in front of them. Together with one of the
 * servers' own codes, an HTTP status such as 400 is no fault.
 */
const isFault = (statusCode: number, code: number) =>
  OWN_CODES.includes(code) ? statusCode >= 500 || statusCode === 429 : statusCode >= 400 || isErrorStatus(code)

/** Whether a message says that the servers are busy or out of order. This is no refusal: the request can be retried. */
const isBusy = (msg: unknown) =>
  /繁忙|频繁|开小差|(系统|服务器|网络)(忙|异常|错误|维护|超时)|稍[后候][再重]试/.test(String(msg))

/** Whether a reply is a success. Codes other than 1 only count if the servers don't say that they are busy. */
function isSuccess(reply: Record<string, unknown>, successRule: string) {
  const code = codeIn(reply)
  const [rule, wanted] = successRule.split(/ (.*)/s)
  switch (rule) {
    case 'msg':
      return reply.msg === wanted
    case 'status':
      return Number(reply.status) === 1
    case 'number':
      return reply.code === 1
    case 'also':
      return code === 1 || (code === Number(wanted) && !isBusy(reply.msg))
    case 'any':
      return code === 1 || (!OWN_CODES.includes(code) && !isBusy(reply.msg))
    default:
      return code === 1
  }
}
