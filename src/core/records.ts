import { Refusal } from './failures'

export const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

/**
 * Takes what the servers sent for what it should be, or refuses it: a page need not fear a text where it expects a
 * list. The model names the fields that the page relies on; those that are missing or `null` come from it, and so do
 * empty texts and lists where something else belongs: that is how many servers write nothing.
 *
 *     const match = take(await addon.getMatchinfo({ id }), { title: '', batch: [] as Batch[] })
 */
export function take<Model extends object>(value: unknown, model: Model): Model {
  if (!isRecord(value)) throw new Refusal('没有找到这里的内容')
  const taken: Record<string, unknown> = { ...value }
  for (const [name, blank] of Object.entries(model)) {
    const given = value[name]
    const isOther = blank !== undefined && kindOf(given) !== kindOf(blank)
    if (given == null || (isOther && isEmpty(given))) taken[name] = blank
    else if (isOther) throw new Refusal('这里的内容不完整，请稍后再试')
    // A row that is `null` is none.
    else if (Array.isArray(given) && Array.isArray(blank)) taken[name] = given.filter(row => row != null)
  }
  return taken as Model
}

/** The same for a list of records that comes bare. */
export const takeList = <Row extends object>(rows: Row[] | null) =>
  take({ rows }, { rows: [] as Row[] }).rows.filter(isRecord) as Row[]

/** The same for `rows` of a record. For an empty list many servers send nothing in its place. */
export const takeRows = <Row extends object>(answer: unknown) =>
  answer == null || (Array.isArray(answer) && !answer.length) ? [] : takeList(take(answer, { rows: [] as Row[] }).rows)

/** A record without what is `null` in it: another answer may have said more. */
export const withoutNulls = <Row extends object>(row: Row) =>
  Object.fromEntries(Object.entries(row).filter(([, value]) => value != null)) as Row

/** Servers say `null`, an empty text or an empty list for a record that is not there. */
export const isThere = (record: unknown) => isRecord(record) && Object.keys(record).length > 0

const isEmpty = (value: unknown) => value === '' || (Array.isArray(value) && !value.length)

/** Numbers and switches also travel as text. */
const kindOf = (value: unknown) => (Array.isArray(value) ? 'list' : isRecord(value) ? 'record' : 'word')
