import { readStorage } from '@/platform/storage'
import { evenRefused, Refusal } from './failures'

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * Takes what the servers sent for what it should be, or refuses it: a page need not fear a text where it expects a
 * list. The model names the fields that the page relies on. Each comes in the kind that it has there, because servers
 * also send numbers as text and texts as numbers; those that are missing or `null` come from the model, and so do empty
 * texts and lists where something else belongs: that is how many servers write nothing. What a list in the model holds
 * is the model of its rows; records and rows below the first level are never refused, but filled up in the same way.
 *
 *     const match = take(await addon.getMatchinfo({ id }), { title: '', batch: [{ id: 0 }] as Batch[] })
 */
export function take<Model extends object>(value: unknown, model: Model): Model {
  if (!isRecord(value)) throw new Refusal('没有找到这里的内容')
  const isOther = ([name, blank]: [string, unknown]) => !isNothing(value[name], blank) && !isLike(value[name], blank)
  if (Object.entries(model).some(isOther)) throw new Refusal('这里的内容不完整，请稍后再试')
  return withKinds(value, model)
}

/**
 * The same for a list of records, which some servers send as `rows` of another: `takeList(await v1.sportsItme<Sport[]>(),
 * { id: 0 })`. For an empty one many send nothing in its place.
 */
export function takeList<Row extends object>(list: List<Row>, model?: Partial<NoInfer<Row>>) {
  const record = isRecord(list) && 'rows' in list ? list : { rows: list }
  return take(record, { rows: (model ? [model] : []) as Row[] }).rows.filter(isRecord) as Row[]
}
type List<Row> = Row[] | { rows: Row[] | null } | null | undefined

/**
 * Asks for a list that may be empty: many servers refuse to show it then. A lost network says nothing of the kind.
 *
 *     const players = useContent(() => listOf(addon.getPlayers<Player[]>()))
 */
export const listOf = async <Row extends object>(asked: Promise<List<Row>>, model?: Partial<NoInfer<Row>>) =>
  takeList(await evenRefused(asked), model)

/**
 * Asks for what may not be there yet, and for what a page can do without: where it is refused, it is `blank`.
 *
 *     const body = useContent(() => orBlank(v1.BMICalculator(), { height: 0, weight: 0 }))
 */
export async function orBlank<Model extends object>(asked: Promise<unknown>, blank: Model) {
  const answer = await evenRefused(asked)
  return take(answer == null || isEmpty(answer) ? {} : answer, blank)
}

type Filling<Kept> = Kept extends readonly (infer Row)[] ? readonly Partial<Row>[] : Kept

/**
 * Reads what this phone keeps as `take` reads what the servers send, but refuses nothing: another version of the app may
 * have written it, and nobody could mend it. What is no such thing is the model's, and a row that is none is left out.
 *
 *     const reports = readKept<Report[]>('fieldReports', [{ files: [] }])
 */
export const readKept = <Kept extends object>(key: string, model: Filling<NoInfer<Kept>>) =>
  inKindOf(model, readStorage(key)) as Kept

/** Of those that look the same, the one that was made last. */
export const newest = <Row extends { id?: number }>(rows: readonly Row[], isSame: (row: Row) => boolean = () => true) =>
  rows.filter(isSame).sort((one, other) => (other.id ?? 0) - (one.id ?? 0))[0] as Row | undefined

/** Servers say `null`, an empty text or an empty list for a record that is not there. */
export const isThere = (record: unknown) => isRecord(record) && Object.keys(record).length > 0

/** What else a record holds stays as it came. */
function withKinds<Model extends object>(record: object, model: Model) {
  const taken: Record<string, unknown> = { ...record }
  for (const [name, blank] of Object.entries(model)) taken[name] = inKindOf(blank, taken[name])
  return taken as Model
}

function inKindOf(blank: unknown, given: unknown): unknown {
  const counts = isLike(given, blank) && !isNothing(given, blank)
  if (Array.isArray(blank)) return counts ? rowsLike(blank[0], given as unknown[]) : []
  if (isRecord(blank)) return withKinds(counts ? (given as object) : {}, blank)
  return counts ? wordLike(blank, given) : blank
}

/** A row that is `null` is none. */
const rowsLike = (model: unknown, rows: unknown[]) =>
  rows.filter(row => row != null && isLike(row, model)).map(row => (model === undefined ? row : inKindOf(model, row)))

/** Whatever names a thing is compared somewhere, so that is a number in every reply, with a model or without. */
export function numberIds(reply: unknown) {
  if (Array.isArray(reply)) reply.forEach(numberIds)
  else if (isRecord(reply))
    for (const [name, value] of Object.entries(reply)) {
      if (typeof value === 'object') numberIds(value)
      else if (/(^|_)([a-z]?|user)id$/.test(name)) reply[name] = wordLike(0, value)
    }
}

/** A text is a number only where that is written the same: "007", "60.00" and long ids stay. "0" is no. */
export function wordLike(blank: unknown, given: unknown) {
  if (typeof blank === 'boolean') return given !== '0' && Boolean(given)
  if (typeof blank === 'number') return String(Number(given)) === String(given) ? Number(given) : given
  return typeof blank === 'string' && typeof given === 'number' ? String(given) : given
}

const isNothing = (given: unknown, blank: unknown) =>
  given == null || (isLike(given, blank) ? given === '' && typeof blank === 'number' : isEmpty(given))

const isEmpty = (value: unknown) => value === '' || value === false || (Array.isArray(value) && !value.length)

const isLike = (given: unknown, blank: unknown) => blank === undefined || kindOf(given) === kindOf(blank)

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : isRecord(value) ? 'record' : 'word')
