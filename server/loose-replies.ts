/**
 * With `REPLIES=loose`, the mock server replies as loosely as real ones may. Numbers are sent as text. An empty list or
 * a missing record is refused. Success has another code wherever the app accepts any. An expired session in the shop is
 * only an HTTP status. Fields that real servers may leave out are missing. The first request for an event pass fails.
 */
const isLoose = process.env.REPLIES === 'loose'

/**
 * The app's endpoint tables, which say `any` where the app takes nearly every `code` for success. They are read as
 * text, as the servers don't run the app's code.
 */
const tables = import.meta.glob<string>('../src/core/api/{addon-table,v1-table,ball}.ts', {
  query: '?raw',
  import: 'default',
  eager: true,
})
const anyCode = new Set(
  Object.values(tables)
    .flatMap(text => [...text.matchAll(/'(?:GET|POST)(?::json)? (\S+).* \| any'/g)])
    .map(([, path]) => (path.startsWith('/') ? path : `/api/${path}`).toLowerCase()),
)
const isShop = (path: string) => path.startsWith('/api/fenwshop/')

/** By endpoint: a field that real servers may leave out. */
const optionalFields: Partial<Record<string, string>> = {
  '/api/fenwshop/pay/moneylog': 'data.data.id',
  '/api/om/match/detail': 'data.id',
  '/api/v1/kvra/instructor/pipei': 'data.on_duty',
  '/api/v1/kvra/sports_map/mapsearch': 'data.data.datatype',
  '/api/v1/zovazovi/index/orderdetail': 'data.address_info.id',
}

/** With `REPLIES=loose`, the first request to these endpoints fails. The app soon tries them again by itself. */
const failingOnce = new Set(['/addons/match/pass_code/create'])

/** Returns the error with which an endpoint fails once, or undefined if it shall work. */
export const failOnce = (path: string) =>
  isLoose && failingOnce.delete(path) ? { code: 500, msg: '系统异常', data: null } : undefined

interface Reply {
  code?: number | string
  [field: string]: unknown
}

/**
 * With `REPLIES=loose`, makes a reply as inexact as those of real servers may be. `answer` is what the endpoint
 * returned, `body` the whole reply; `path` is in lower case.
 */
export function loosened(path: string, answer: unknown, body: object): { body: object; status?: number } {
  if (!isLoose) return { body }
  if (isNothing(answer)) return loosened(path, undefined, { code: 0, success: false, msg: '暂无数据', data: null })
  const { code, ...rest } = body as Reply
  const told = withTexts(withoutField(optionalFields[path], Array.isArray(body) ? body : rest)) as object
  if (code === undefined) return { body: told }
  if (isShop(path)) return { body: told, status: code === 401 ? 401 : undefined }
  // Only replies of the shop have `success`.
  return { body: { ...told, success: undefined, code: code === 1 && anyCode.has(path) ? 200 : code } }
}

/**
 * Returns whether the endpoint found nothing. Undefined doesn't count: the endpoint has succeeded, and has no data to
 * return.
 */
function isNothing(answer: unknown): boolean {
  if (answer === null || (Array.isArray(answer) && !answer.length)) return true
  const { data, total } = Object(answer) as { data?: unknown; total?: number }
  return total === 0 && isNothing(data)
}

/** Removes the field at a path such as `data.address_info.id`; in lists, from every row. */
function withoutField(place: string | undefined, value: unknown): unknown {
  if (!place || typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(row => withoutField(place, row))
  const [name, inner] = place.split(/\.(.*)/s)
  const { [name!]: field, ...rest } = value as Record<string, unknown>
  return inner ? { ...rest, [name!]: withoutField(inner, field) } : rest
}

function withTexts(value: unknown): unknown {
  if (typeof value === 'number') return String(value)
  if (Array.isArray(value)) return value.map(withTexts)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, withTexts(field)]))
}
