import { v1 } from '@/core/api/v1'
import { homeCityName, homeDistricts, homeProvinceName, type District, type Districts } from '@/core/places/city'
import { formatDate, timeToTimestamp } from '@/core/values/dates'
import { isRecord } from '@/core/api/records'
import { busy, choose, openLazyOverlay } from '@/platform/dialogs'
import { timeColumns, timeText, type Columns } from './time-columns'

const pickFrom = (columns: Columns, title?: string, value?: string[]) =>
  openLazyOverlay<string[]>(() => import('./PickerSheet.vue'), { columns, title, value })

/** Lets the user choose one of several texts. Returns undefined if they cancel. */
export async function pickOne(items: readonly string[], title?: string, value?: string): Promise<string | undefined> {
  if (items.length <= 8) return items[await choose([...items], title)]
  return (await pickFrom(() => [[...items]], title, value ? [value] : []))?.[0]
}

/** Lets the user choose one of several texts and confirm it: for choices where a wrong tap has consequences. */
export const pickAndConfirm = async (items: readonly string[], title?: string, value?: string) =>
  (await pickFrom(() => [[...items]], title, value ? [value] : []))?.[0]

/**
 * Lets the user choose one of several records and confirm it. If several have the same text, it adds numbers, as a
 * picker wheel can't tell equal texts apart.
 */
export async function pickRecordAndConfirm<Row>(
  rows: readonly Row[],
  textOf: (row: Row) => string,
  title?: string,
  value?: Row,
) {
  const texts = rows.map(textOf).map((text, at, all) => {
    const number = all.slice(0, at + 1).filter(other => other === text).length
    return number > 1 ? `${text}（${number}）` : text
  })
  const chosen = await pickAndConfirm(texts, title, value && texts[rows.indexOf(value)])
  return chosen === undefined ? undefined : rows[texts.indexOf(chosen)]
}

/** Lets the user choose one of several records, even if some of them have the same text. */
export async function pickRecord<Row>(rows: readonly Row[], textOf: (row: Row) => string, title?: string) {
  return rows[await choose(rows.map(textOf), title)] as Row | undefined
}

interface TimeLimits {
  /** What the picker shows at first. The default is an hour after `after`, or else now. */
  value?: string
  /** Only times up to now can be picked. Otherwise only later ones can. */
  past?: boolean
  /** The time must be later than `after`, and no later than `until`. */
  after?: string
  until?: string
}

const HOUR_MS = 3_600_000

/**
 * Lets the user pick a date or time, and returns it in the format of the pattern: `pickTime('yyyy-MM-dd')`,
 * `pickTime('hh:mm')`.
 */
export async function pickTime(pattern: string, title?: string, { value, past, after, until }: TimeLimits = {}) {
  const now = Date.now()
  const before = after ? timeToTimestamp(after) : 0
  const min = past ? undefined : Math.max(now, before + 60_000)
  const max = past ? now : until ? timeToTimestamp(until) : undefined
  const opening = value || (after && formatDate(before + HOUR_MS, 'yyyy-MM-dd hh:mm:ss'))
  const { columns, start } = timeColumns(pattern, opening, min, max)
  const chosen = await pickFrom(columns, title, start)
  return chosen && timeText(pattern, chosen)
}

/** Lets the user pick a district: of the whole country, or only of the city that the app serves. */
export async function pickDistrict({ home = false, value }: { home?: boolean; value?: Partial<District> } = {}) {
  const places = home ? homePlaces : (await import('./districts')).withAllProvinces(homePlaces)
  const columns: Columns = ([province, city]) => {
    const cities = places[province] ?? Object.values(places)[0]
    return [Object.keys(places), Object.keys(cities), cities[city] ?? Object.values(cities)[0]]
  }
  const chosen = await pickFrom(columns, '选择地区', [value?.province ?? '', value?.city ?? '', value?.area ?? ''])
  if (!chosen) return undefined
  const [province, city, area] = chosen
  return { province, city, area } satisfies District
}

const homePlaces: Districts = { [homeProvinceName]: { [homeCityName]: homeDistricts } }

interface Street {
  id: number
  name: string
  shortname: string
}

/**
 * Lets the user pick a street of a district. Returns undefined if they cancel, or if the server knows no streets there,
 * as is often the case.
 */
export async function pickStreet(area: string) {
  const done = busy()
  // This endpoint sends its rows in place of the message.
  const { msg: streets }: { msg: unknown } = await v1.searchStreet.reply({ area }).finally(done)
  if (!isStreets(streets) || !streets.length) return undefined
  // Some rows have only one of the two names.
  const named = streets.map(({ id, name, shortname }) => ({
    id,
    name: name || shortname,
    shortname: shortname || name,
  }))
  const chosen = await pickOne(
    named.map(({ shortname }) => shortname),
    '选择街道',
  )
  return named.find(({ shortname }) => shortname === chosen)
}

const isStreets = (value: unknown): value is Street[] => Array.isArray(value) && value.every(isRecord)
