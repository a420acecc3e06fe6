import type { HttpResponse } from '@/platform/http'
import { HttpFailure } from '@/platform/http'
import { endSession } from '../entrance'
import { Refusal, SignInNeeded } from '../failures'
import { isRecord, numberIds } from '../records'
import { waitIfHeld } from './held'

/** What the servers answer. Some endpoints send the code as text. */
export interface Reply<Data = unknown> {
  code: number | string
  /** For the user. */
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
 * An endpoint is a row of a table: the method, the path, the names of its fields ("..." for a record of the caller's)
 * and, behind " | ", what its yes looks like where that is not the code 1:
 *
 *     'POST v1/Information/send receiver_id content | msg 发送成功'    this text in `msg`
 *     'GET v1/kvra/book/list page | status'                          the number 1 in `status`
 *     'GET v1/kvra/book/openDoor device_id | number'                 the code 1, but not as text
 *     'POST om/Cert/mycert match_id | any'                           every code but 0 and those of a fault; also none
 *     'GET miniform/District/getCountry | bare'                      the body itself is the data
 *     'POST v2/Outdoor/saveRun coordinate | also -1'                 the code 1, or this one
 */
type Asked<Row extends string> = Row extends `${infer Before} | ${string}` ? Before : Row
type Named<Row extends string> = Row extends `${string} ${string} ${infer Names}` ? Names : never
type Split<Names extends string> = Names extends `${infer Name} ${infer Rest}` ? Name | Split<Rest> : Names
type Value = string | number | boolean | object | null | undefined
type FieldsOf<Names extends string> = [Names] extends ['...'] ? object : { [Name in Split<Names>]?: Value }

interface Endpoint<Fields> {
  /** Answers the data. A "no" is thrown as `Refusal`, a missing session as `SignInNeeded`, no answer as `HttpFailure`. */
  <Data = unknown>(fields?: Fields): Promise<Data>
  /** Answers the whole reply of a success: for its words, and for what stands beside the data. */
  reply<Data = unknown, Beside = unknown>(fields?: Fields): Promise<Reply<Data> & Beside>
}
export type Client<Table> = {
  readonly [Name in keyof Table]: Table[Name] extends string ? Endpoint<FieldsOf<Named<Asked<Table[Name]>>>> : never
}

export interface Call {
  method: 'GET' | 'POST'
  isJson: boolean
  path: string
  fields: Record<string, unknown>
  /** The session that it is sent with. */
  token: string
}

/**
 * Makes the functions of a table. The ways to the servers differ only in how they send. A long table comes with the
 * first call: nothing that the first page is drawn with needs it.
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
      const [way, path] = asked.split(' ')
      const [method, isJson] = way.split(':') as ['GET' | 'POST', string?]
      return read(await send({ method, isJson: !!isJson, path, fields: sent, token }), yes, token)
    }
    return Object.assign(async (fields?: Call['fields']) => (await reply(fields)).data, { reply })
  }

  const made: Partial<Record<string, ReturnType<typeof endpoint>>> = {}
  return new Proxy(made, { get: (_, name: string) => (made[name] ??= endpoint(name)) }) as unknown as Client<Table>
}

const failed = () => {
  throw new HttpFailure('request:fail 网络连接失败')
}

/** With these the servers themselves speak, whatever the HTTP status is: yes, no, no session, no right. */
const OWN_CODES = [1, 0, 401, 403]
/** An HTTP status that is a no for good, whoever says it on the way to them. */
const TOO_LARGE = 413
/** A code in a reply that says what the HTTP status of the same number does: a fault. */
const isFault = (code: number) => code >= 400 && code < 600 && !OWN_CODES.includes(code)
/** So servers put off what they are asked. They don't refuse it. */
const isPutOff = (words: unknown) =>
  /繁忙|频繁|开小差|(系统|服务器|网络)(忙|异常|错误|维护|超时)|稍[后候][再重]试/.test(String(words))

/**
 * Tells a yes from a no, from a missing session, and from what is no answer at all: a web page in place of the answer,
 * as a hotel's network sends it, and whatever comes from servers that broke down or have too much to do. After no answer
 * nobody knows what has happened, so whoever sent something keeps it.
 */
export function read({ statusCode, data: reply }: HttpResponse, yes = '', token = ''): Partial<Reply> {
  numberIds(reply)
  const code = isRecord(reply) ? Number(reply.code ?? NaN) : NaN
  const isShop = yes === 'success'
  if (yes === 'bare' && statusCode < 400 && (Array.isArray(reply) || (isRecord(reply) && !('code' in reply))))
    return { data: reply }
  // The shop has no codes: there the HTTP status alone tells a lapsed session.
  if (code === 401 || (isShop && statusCode === 401 && !(isRecord(reply) && isYes(reply, code, yes)))) {
    endSession(token)
    throw new SignInNeeded()
  }
  if (statusCode === TOO_LARGE) throw new Refusal('文件太大，没有传上去')

  const msg = isRecord(reply) && typeof reply.msg === 'string' ? reply.msg : ''
  const isTheirs = isRecord(reply) && ((isShop && 'success' in reply) || OWN_CODES.includes(code))
  const isBroken = statusCode >= 500 || statusCode === 429 || (statusCode >= 400 && !isTheirs) || isFault(code)
  if (isRecord(reply) && !isBroken) {
    if (isYes(reply, code, yes)) return reply
    if (!isPutOff(msg)) throw new Refusal(msg, reply.data)
  }
  throw new HttpFailure(`request:fail ${msg || '网络请求错误！'}`, isBroken ? '' : msg)
}

function isYes(reply: Record<string, unknown>, code: number, yes: string) {
  const [kind, words] = yes.split(/ (.*)/s)
  if (kind === 'msg') return reply.msg === words
  if (kind === 'status') return Number(reply.status) === 1
  if (kind === 'number') return reply.code === 1
  // The shop also asks the main server, which may answer in its own form: by a code, without the shop's flag.
  if (kind === 'success') return 'success' in reply ? reply.success === true : code === 1 || code === 200
  if (code === 1) return true
  const isOther = kind === 'also' ? code === Number(words) : kind === 'any' && !OWN_CODES.includes(code)
  return isOther && !isPutOff(reply.msg)
}
