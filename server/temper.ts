/**
 * The local servers are kinder than real ones need be. With `TEMPER=rough` they answer as loosely as those may: numbers
 * come as text, an empty list or a missing record as a "no", a yes as another code wherever the app takes any, a lapsed
 * session in the shop as an HTTP status alone, what only kind servers send is left out, and the first code of an event
 * pass is asked for in vain: they are broken.
 */
const isRough = process.env.TEMPER === 'rough'

/** The app's own rows say where any code is a yes. They are read as text: the servers run nothing of the app. */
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

/** Real servers needn't send these, by the paths of their endpoints. */
const extras: Partial<Record<string, string>> = {
  '/api/fenwshop/pay/moneylog': 'data.data.id',
  '/api/om/match/detail': 'data.id',
  '/api/v1/kvra/instructor/pipei': 'data.on_duty',
  '/api/v1/kvra/sports_map/mapsearch': 'data.data.datatype',
  '/api/v1/zovazovi/index/orderdetail': 'data.address_info.id',
}

/** What the app soon asks again by itself: these break once, by the paths of their endpoints. */
const fragile = new Set(['/addons/match/pass_code/create'])

/** What broken servers say instead of doing what they are asked. */
export const breakdown = (path: string) =>
  isRough && fragile.delete(path) ? { code: 500, msg: '系统异常', data: null } : undefined

interface Reply {
  code?: number | string
  [field: string]: unknown
}

/** `answer` is what the endpoint returned, `body` the whole reply. Paths come in small letters. */
export function tempered(path: string, answer: unknown, body: object): { body: object; status?: number } {
  if (!isRough) return { body }
  if (isNothing(answer)) return tempered(path, undefined, { code: 0, success: false, msg: '暂无数据', data: null })
  const { code, ...rest } = body as Reply
  const told = withTexts(without(extras[path], Array.isArray(body) ? body : rest)) as object
  if (code === undefined) return { body: told }
  if (isShop(path)) return { body: told, status: code === 401 ? 401 : undefined }
  // The flag is the shop's own.
  return { body: { ...told, success: undefined, code: code === 1 && anyCode.has(path) ? 200 : code } }
}

/** An endpoint that only does something returns nothing at all, and that is a yes. */
function isNothing(answer: unknown): boolean {
  if (answer === null || (Array.isArray(answer) && !answer.length)) return true
  const { data, total } = Object(answer) as { data?: unknown; total?: number }
  return total === 0 && isNothing(data)
}

/** The same without the field that lies there: `data.address_info.id`. Rows of lists are looked through. */
function without(place: string | undefined, value: unknown): unknown {
  if (!place || typeof value !== 'object' || value === null) return value
  if (Array.isArray(value)) return value.map(row => without(place, row))
  const [name, inner] = place.split(/\.(.*)/s)
  const { [name!]: field, ...rest } = value as Record<string, unknown>
  return inner ? { ...rest, [name!]: without(inner, field) } : rest
}

function withTexts(value: unknown): unknown {
  if (typeof value === 'number') return String(value)
  if (Array.isArray(value)) return value.map(withTexts)
  if (typeof value !== 'object' || value === null) return value
  return Object.fromEntries(Object.entries(value).map(([name, field]) => [name, withTexts(field)]))
}
