import { readStorage } from '@/platform/storage'
import { dataEvenIfRefused, Refusal } from './failures'

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * Checks and converts a record from the servers, so that a page never gets a text where it expects a list. The model
 * holds the fields that the page relies on, with their defaults:
 * - Each field gets the type that it has in the model, as servers also send numbers as text and text as numbers.
 * - The default replaces a field that is missing or `null`, and an empty text or list where another type belongs: many
 *   servers send these for "nothing".
 * - Any other field of a wrong kind throws a `Refusal`. Records and rows below the first level are completed in the
 *   same way, but never refused.
 * - The first entry of a list in the model is the model of its rows.
 *
 *     const match = parseRecord(await addon.getMatchinfo({ id }), { title: '', batch: [{ id: 0 }] as Batch[] })
 */
export function parseRecord<Model extends object>(value: unknown, model: Model): Model {
  if (!isRecord(value)) throw new Refusal('没有找到这里的内容')
  const isOther = ([name, blank]: [string, unknown]) => !isNothing(value[name], blank) && !isLike(value[name], blank)
  if (Object.entries(model).some(isOther)) throw new Refusal('这里的内容不完整，请稍后再试')
  return withKinds(value, model)
}

/**
 * Like `parseRecord`, for a list of records: `parseList(await v1.sportsItme<Sport[]>(), { id: 0 })`. Some servers send
 * a record with the list in `rows`, and many send nothing instead of an empty list.
 */
export function parseList<Row extends object>(list: List<Row>, model?: Partial<NoInfer<Row>>) {
  const record = isRecord(list) && 'rows' in list ? list : { rows: list }
  return parseRecord(record, { rows: (model ? [model] : []) as Row[] }).rows.filter(isRecord) as Row[]
}
type List<Row> = Row[] | { rows: Row[] | null } | null | undefined

/**
 * Loads a list that may be empty. A refusal counts as an empty list, as many servers refuse to show one. A lost network
 * still throws.
 *
 *     const players = useContent(() => listOrEmpty(addon.getPlayers<Player[]>()))
 */
export const listOrEmpty = async <Row extends object>(asked: Promise<List<Row>>, model?: Partial<NoInfer<Row>>) =>
  parseList(await dataEvenIfRefused(asked), model)

/**
 * Loads a record that may not exist yet, or that the page can do without. If the servers refuse it, returns `blank`.
 *
 *     const body = useContent(() => blankIfRefused(v1.BMICalculator(), { height: 0, weight: 0 }))
 */
export async function blankIfRefused<Model extends object>(asked: Promise<unknown>, blank: Model) {
  const answer = await dataEvenIfRefused(asked)
  return parseRecord(answer == null || isEmpty(answer) ? {} : answer, blank)
}

type Filling<Kept> = Kept extends readonly (infer Row)[] ? readonly Partial<Row>[] : Kept

/**
 * Reads a stored value and converts it as `parseRecord` does, but never throws: another version of the app may have
 * written it, and the user couldn't correct it. Defaults replace values of a wrong kind, and rows of a wrong kind are
 * left out.
 *
 *     const reports = readStorageAs<Report[]>(REPORTS_KEY, [{ files: [] }])
 */
export const readStorageAs = <Kept extends object>(key: string, model: Filling<NoInfer<Kept>>) =>
  inKindOf(model, readStorage(key)) as Kept

/** The newest of the rows that `isSame` accepts: the one with the highest id. */
export const newest = <Row extends { id?: number }>(rows: readonly Row[], isSame: (row: Row) => boolean = () => true) =>
  rows.filter(isSame).sort((one, other) => (other.id ?? 0) - (one.id ?? 0))[0] as Row | undefined

/** Whether a record exists. For a missing one, servers send `null`, an empty text or an empty list. */
export const isThere = (record: unknown) => isRecord(record) && Object.keys(record).length > 0

/** Converts the fields that the model names. All others stay as they came. */
function withKinds<Model extends object>(record: object, model: Model) {
  const taken: Record<string, unknown> = { ...record }
  for (const [name, blank] of Object.entries(model)) taken[name] = inKindOf(blank, taken[name])
  return taken as Model
}

function inKindOf(blank: unknown, given: unknown): unknown {
  const counts = isLike(given, blank) && !isNothing(given, blank)
  if (Array.isArray(blank)) return counts ? rowsLike(blank[0], given as unknown[]) : []
  if (isRecord(blank)) return withKinds(counts ? (given as object) : {}, blank)
  return counts ? toTypeOf(blank, given) : blank
}

/** Leaves out rows that are `null` or of another kind than the model. */
const rowsLike = (model: unknown, rows: unknown[]) =>
  rows.filter(row => row != null && isLike(row, model)).map(row => (model === undefined ? row : inKindOf(model, row)))

/** Converts all ids in a reply to numbers, as pages compare ids. This includes ids that no model names. */
export function convertIdsToNumbers(reply: unknown) {
  if (Array.isArray(reply)) reply.forEach(convertIdsToNumbers)
  else if (isRecord(reply))
    for (const [name, value] of Object.entries(reply)) {
      if (typeof value === 'object') convertIdsToNumbers(value)
      else if (/(^|_)([a-z]?|user)id$/.test(name)) reply[name] = toTypeOf(0, value)
    }
}

/**
 * Converts a value to the type of `blank`. A text becomes a number only if the number is written in the same way:
 * "007", "60.00" and long ids stay text. As a boolean, "0" is false.
 */
export function toTypeOf(blank: unknown, given: unknown) {
  if (typeof blank === 'boolean') return given !== '0' && Boolean(given)
  if (typeof blank === 'number') return String(Number(given)) === String(given) ? Number(given) : given
  return typeof blank === 'string' && typeof given === 'number' ? String(given) : given
}

const isNothing = (given: unknown, blank: unknown) =>
  given == null || (isLike(given, blank) ? given === '' && typeof blank === 'number' : isEmpty(given))

const isEmpty = (value: unknown) => value === '' || value === false || (Array.isArray(value) && !value.length)

const isLike = (given: unknown, blank: unknown) => blank === undefined || kindOf(given) === kindOf(blank)

const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : isRecord(value) ? 'record' : 'word')
