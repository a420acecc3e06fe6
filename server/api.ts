import { Refusal } from './refusal'
import { failOnce, loosened } from './loose-replies'
import { people, type Person } from './data/people/people'

export { refuse } from './refusal'

/**
 * The fields of a request, from its query, form or JSON body. Numbers and booleans are text, lists and records JSON
 * text.
 */
export type Fields = Partial<Record<string, string>>

export interface EndpointCall<User = Person> {
  request: Request
  fields: Fields
  files: File[]
  user: User
}

type Handler<User = Person> = (call: EndpointCall<User>) => unknown
type OpenEndpoint = { open: Handler<Person | undefined> }
export type EndpointTable = Record<`${'GET' | 'POST'} /${string}`, Handler | OpenEndpoint>

/**
 * Declares endpoints. What a handler returns is the reply's `data`. Capital letters and doubled slashes in paths make
 * no difference.
 */
export const endpoints = (table: EndpointTable) => table

/** Marks an endpoint that also replies to people without a session. */
export const open = (handler: Handler<Person | undefined>): OpenEndpoint => ({ open: handler })

class Body {
  constructor(readonly body: object) {}
}

/** Replies with the body as it is, for endpoints that don't send their data in `data`. */
export const replyWithBody = (body: object) => new Body(body)

/** Pages of the shop read `success`, all others `code`. */
const reply = (code: number, msg: string, data: unknown) =>
  replyWithBody({ code, success: code === 1, msg, data, time: Math.floor(Date.now() / 1000) })

export const say = (msg: string, data: unknown = null) => reply(1, msg, data)

/** Thrown if a request can't be parsed. */
export class BadRequestError extends Error {}

export function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch (error) {
    throw new BadRequestError(String(error))
  }
}

/** Returns the page of a list that the request asks for. */
export function paged<Row>(rows: Row[], fields: Fields, size = 10) {
  const per_page = Number(fields.limit) || size
  const current_page = Math.max(1, Number(fields.page) || 1)
  const last_page = Math.max(1, Math.ceil(rows.length / per_page))
  const data = rows.slice((current_page - 1) * per_page, current_page * per_page)
  return { data, total: rows.length, per_page, current_page, last_page }
}

/** Reads a list that was sent as JSON or separated by commas. */
export function listOf(text = ''): string[] {
  if (text.startsWith('[')) return (parse(text) as unknown[]).map(String)
  return text ? text.split(',') : []
}

/** Reads a list of records that was sent as JSON. */
export function recordsOf(text = '[]'): Fields[] {
  const list = parse(text)
  if (!Array.isArray(list)) throw new BadRequestError(`No list: ${text.slice(0, 20)}`)
  return list.map(record => textOf(Object(record) as Record<string, unknown>))
}

/** Reads a record that was sent as JSON. */
export function recordOf(text = '{}'): Fields {
  const record = parse(text) as Record<string, unknown> | null
  return textOf(record ?? {})
}

const textOf = (record: Record<string, unknown>): Fields =>
  Object.fromEntries(
    Object.entries(record)
      .filter(([, value]) => value != null)
      .map(([name, value]) => [name, typeof value === 'object' ? JSON.stringify(value) : String(value)]),
  )

/**
 * The address of a sample picture, by its name (see drawing/photo.ts). Pictures that users have uploaded have an
 * address already, which stays as it is.
 */
export const photoUrl = (name: string) => (name.includes('/') ? name : `/uploads/${name}.png`)

const normalised = (path: string) =>
  path
    .toLowerCase()
    .replace(/\/{2,}/g, '/')
    .replace(/(?<=.)\/$/, '')

/** Answers requests from the endpoints of all tables. */
export function serve(tables: EndpointTable[]) {
  const table = new Map<string, Handler | OpenEndpoint>()
  for (const [name, endpoint] of tables.flatMap(Object.entries<Handler | OpenEndpoint>)) {
    if (table.has(normalised(name))) console.warn(`Two endpoint tables answer ${name}`)
    table.set(normalised(name), endpoint)
  }

  return async (request: Request): Promise<Response> => {
    const { pathname } = new URL(request.url)
    const endpoint = table.get(normalised(`${request.method} ${pathname}`))
    try {
      const call = { request, ...(await readRequest(request)) }
      if (!endpoint) {
        // Only the names of fields are logged: their values may be secret.
        console.warn(`No endpoint for ${request.method} ${pathname} (${Object.keys(call.fields).join(', ')})`)
        return Response.json(reply(404, `没有这个接口：${pathname}`, null).body, { status: 404 })
      }
      const broken = failOnce(normalised(pathname))
      if (broken) return Response.json(broken)
      const answer = await callEndpoint(endpoint, call)
      return respond(pathname, answer instanceof Body ? answer : reply(1, '', answer ?? null), answer)
    } catch (error) {
      if (error instanceof Refusal) return respond(pathname, reply(error.code, error.msg, error.data))
      if (error instanceof BadRequestError)
        return Response.json(reply(400, '请求格式不正确', null).body, { status: 400 })
      console.error(`${request.method} ${pathname}`, error)
      return Response.json(reply(500, '服务器开小差了', null).body, { status: 500 })
    }
  }
}

function respond(path: string, whole: Body, answer?: unknown) {
  const { body, status } = loosened(normalised(path), answer, whole.body)
  return Response.json(body, { status })
}

function callEndpoint(endpoint: Handler | OpenEndpoint, call: Omit<EndpointCall, 'user'>) {
  const token = call.request.headers.get('token')
  const user = token ? people.find(person => person.token === token) : undefined
  if (typeof endpoint !== 'function') return endpoint.open({ ...call, user })
  return user ? endpoint({ ...call, user }) : reply(401, '请登录后操作', null)
}

async function readRequest(request: Request) {
  const fields: Fields = Object.fromEntries(new URL(request.url).searchParams)
  const files: File[] = []
  if (request.method !== 'POST') return { fields, files }

  const type = request.headers.get('content-type') ?? ''
  if (/form/.test(type)) {
    const form = await request.formData().catch(error => {
      throw new BadRequestError(String(error))
    })
    for (const [name, value] of form) {
      if (typeof value === 'string') fields[name] = value
      else files.push(value)
    }
  } else {
    Object.assign(fields, recordOf((await request.text()) || undefined))
  }
  return { fields, files }
}
