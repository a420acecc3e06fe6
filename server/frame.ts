import { Refusal } from './refusal'
import { breakdown, tempered } from './temper'
import { people, type Person } from './world/people/people'

export { refuse } from './refusal'

/** What a call brings, from query, form and JSON alike: numbers and switches as text, lists and records as JSON. */
export type Fields = Partial<Record<string, string>>

export interface Call<User = Person> {
  request: Request
  fields: Fields
  files: File[]
  user: User
}

type Handler<User = Person> = (call: Call<User>) => unknown
type Open = { open: Handler<Person | undefined> }
export type Endpoints = Record<`${'GET' | 'POST'} /${string}`, Handler | Open>

/** What a handler returns is the reply's `data`. Paths match in any case and with doubled slashes. */
export const endpoints = (table: Endpoints) => table

/** Answers people without a session too. */
export const open = (handler: Handler<Person | undefined>): Open => ({ open: handler })

class Body {
  constructor(readonly body: object) {}
}

/** The body as it is, for the endpoints that answer beside `data`. */
export const whole = (body: object) => new Body(body)

/** Pages look at `code`, those of the shop at `success`. */
const reply = (code: number, msg: string, data: unknown) =>
  whole({ code, success: code === 1, msg, data, time: Math.floor(Date.now() / 1000) })

export const say = (msg: string, data: unknown = null) => reply(1, msg, data)

/** What was sent can't be read. */
export class Broken extends Error {}

export function parse(text: string): unknown {
  try {
    return JSON.parse(text)
  } catch (error) {
    throw new Broken(String(error))
  }
}

/** The page of a list that the call asks for. */
export function paged<Row>(rows: Row[], fields: Fields, size = 10) {
  const per_page = Number(fields.limit) || size
  const current_page = Math.max(1, Number(fields.page) || 1)
  const last_page = Math.max(1, Math.ceil(rows.length / per_page))
  const data = rows.slice((current_page - 1) * per_page, current_page * per_page)
  return { data, total: rows.length, per_page, current_page, last_page }
}

/** A list that travelled as JSON or with commas. */
export function listOf(text = ''): string[] {
  if (text.startsWith('[')) return (parse(text) as unknown[]).map(String)
  return text ? text.split(',') : []
}

/** Records that travelled as JSON. */
export function recordsOf(text = '[]'): Fields[] {
  const list = parse(text)
  if (!Array.isArray(list)) throw new Broken(`No list: ${text.slice(0, 20)}`)
  return list.map(record => textOf(Object(record) as Record<string, unknown>))
}

/** A record that travelled as JSON. */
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
 * Where the image store has a picture of the sample data; drawing/photo.ts says how they are named. What people have sent
 * has an address already.
 */
export const photo = (name: string) => (name.includes('/') ? name : `/uploads/${name}.png`)

const plain = (path: string) =>
  path
    .toLowerCase()
    .replace(/\/{2,}/g, '/')
    .replace(/(?<=.)\/$/, '')

/** Answers requests from the endpoints of all areas. */
export function serve(areas: Endpoints[]) {
  const table = new Map<string, Handler | Open>()
  for (const [name, endpoint] of areas.flatMap(Object.entries<Handler | Open>)) {
    if (table.has(plain(name))) console.warn(`Two areas answer ${name}`)
    table.set(plain(name), endpoint)
  }

  return async (request: Request): Promise<Response> => {
    const { pathname } = new URL(request.url)
    const endpoint = table.get(plain(`${request.method} ${pathname}`))
    try {
      const call = { request, ...(await read(request)) }
      if (!endpoint) {
        // What was sent may be secret, and stays out of the log.
        console.warn(`No endpoint for ${request.method} ${pathname} (${Object.keys(call.fields).join(', ')})`)
        return Response.json(reply(404, `没有这个接口：${pathname}`, null).body, { status: 404 })
      }
      const broken = breakdown(plain(pathname))
      if (broken) return Response.json(broken)
      const answer = await ask(endpoint, call)
      return tell(pathname, answer instanceof Body ? answer : reply(1, '', answer ?? null), answer)
    } catch (error) {
      if (error instanceof Refusal) return tell(pathname, reply(error.code, error.msg, error.data))
      if (error instanceof Broken) return Response.json(reply(400, '请求格式不正确', null).body, { status: 400 })
      console.error(`${request.method} ${pathname}`, error)
      return Response.json(reply(500, '服务器开小差了', null).body, { status: 500 })
    }
  }
}

function tell(path: string, whole: Body, answer?: unknown) {
  const { body, status } = tempered(plain(path), answer, whole.body)
  return Response.json(body, { status })
}

function ask(endpoint: Handler | Open, call: Omit<Call, 'user'>) {
  const token = call.request.headers.get('token')
  const user = token ? people.find(person => person.token === token) : undefined
  if (typeof endpoint !== 'function') return endpoint.open({ ...call, user })
  return user ? endpoint({ ...call, user }) : reply(401, '请登录后操作', null)
}

async function read(request: Request) {
  const fields: Fields = Object.fromEntries(new URL(request.url).searchParams)
  const files: File[] = []
  if (request.method !== 'POST') return { fields, files }

  const type = request.headers.get('content-type') ?? ''
  if (/form/.test(type)) {
    const form = await request.formData().catch(error => {
      throw new Broken(String(error))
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
