import { reactive, watch, type WatchSource } from 'vue'
import { isExpected, meansEmpty, reasonOf, Refusal } from '@/core/api/failures'
import { isRecord, parseList } from '@/core/api/records'
import { toast } from '@/platform/dialogs'
import { onReturn } from '@/platform/pages'
import { useToday } from '@/ui/page/clock'
import type { CurrentPosition, PositionFields } from '@/ui/maps/current-position'

/** If more pages than this are loaded, only those in view are refreshed. */
const SHORT_LIST_PAGES = 3
const SLOW_AFTER_MS = 300
const NOWHERE: PositionFields = { lng: '', lat: '' }

/** A reply is itself the list of rows, or has it in a field with one of these names. */
const rowNames = ['data', 'rows', 'datas', 'items', 'list'] as const
type RowOf<List> = List extends readonly (infer Row)[]
  ? Row
  : {
      [Name in (typeof rowNames)[number]]: List extends Record<Name, readonly (infer Row)[]> ? Row : never
    }[(typeof rowNames)[number]]

interface ListOptions<Data, List> {
  /**
   * Returns the part of a reply that contains the rows, if they aren't at its top level: `data => data.rankingdata`.
   */
  rows?(data: Data): List
  /**
   * Gives these fields of each row the type that they have here, such as `{ price: 0 }`: servers also send numbers as
   * text.
   */
  row?: object
  /** Number of the first page. */
  first?: 0 | 1
  /**
   * Number of rows on a full page: a page with fewer is the last. Needed only where the server names neither the number
   * of all rows nor the last page.
   */
  size?: number
  /** The first reply contains the whole list. */
  whole?: boolean
  /** Returns the key of a row. Needed only if `id` isn't unique, as in lists with two kinds of rows. */
  key?(row: RowOf<List>): unknown
  /** Filters: when one changes, the list starts again. */
  watch?: WatchSource | WatchSource[]
  /** For lists with distances: the list waits for the phone's position, and starts again if that arrives late. */
  here?: CurrentPosition
}

type InView = [first: number, last: number] | undefined

/** A list that loads page by page. */
export interface Pager<Row, Data = unknown> {
  rows: Row[]
  /** Undefined if the row has no key. */
  keyOf(row: Row): PropertyKey | undefined
  /** The reply to the request for the first page. It may contain more than the rows. */
  data?: Data
  busy: boolean
  /** The first page takes so long that the user should see that the list is loading. */
  slow: boolean
  ended: boolean
  /** The error, if the latest page could not be loaded. */
  failure?: unknown
  /** Loads the first page, unless that has already been requested. */
  start(): void
  more(): Promise<void>
  /** Loads the first page again; the old rows stay until it has arrived. */
  refresh(): Promise<void>
  /** Refreshes the rows that are shown; this also happens whenever the user comes back to the page. */
  renew(): Promise<void>
  /** Tells the list what is in view: `look` returns the indexes of the first and the last visible row. */
  isShownBy(look: () => InView): void
  /** Loads another list, as for a new filter, and ignores replies that are still to come for the former one. */
  restart(): Promise<void>
}

export function usePagedList<Data, List = Data>(
  load: (page: number, place: PositionFields) => Promise<Data>,
  options: ListOptions<Data, List> = {},
): Pager<RowOf<List>, Data> {
  type Row = RowOf<List>
  const { first = 1, size = 0, whole = false, key = idOf, here } = options
  const keyOf = (row: Row) => {
    const own = key(row)
    return own === undefined ? undefined : String(own)
  }
  /** Number of the last page that is loaded. */
  let page: number = first
  /** How many rows the servers have sent with the loaded pages. */
  let received = 0
  /** Number of the latest request. It is 0 until the first. */
  let latest = 0
  /** The refresh or restart that is under way. A silent refresh, as on return to the page, doesn't count. */
  let reloading: Promise<void> | undefined
  let look = (): InView => undefined

  // `as Pager` is needed because `reactive` unwraps refs in the type of the rows. Rows from the servers contain no
  // refs.
  const pager = reactive<Pager<Row, Data>>({
    rows: [],
    keyOf,
    busy: false,
    slow: false,
    ended: false,
    failure: undefined,
    start() {
      if (!latest) void pager.restart()
    },
    async more() {
      if (!latest) return pager.restart()
      if (pager.busy) return
      // All rows are loaded, but their last refresh has failed: try that again.
      if (pager.ended) return pager.failure ? pager.renew() : undefined
      await ask(pager.rows.length ? page + 1 : first)
    },
    refresh: () => tellOf(reloading ?? reload(first)),
    // Sends a new request even if one is under way, as the reply to that may not contain the latest change yet.
    renew: () => tellOf(reload(...pagesToRefresh())),
    isShownBy: shown => void (look = shown),
    async restart() {
      const mine = reload(first)
      // The rows still belong to the former list: hide them if the new one takes long, and remove them if it fails.
      setTimeout(() => {
        if (reloading === mine) pager.slow = true
      }, SLOW_AFTER_MS)
      await mine
      if (pager.failure) Object.assign(pager, { rows: [], ended: false })
    },
  }) as Pager<Row, Data>
  watch([options.watch ?? [], () => here?.late].flat(), () => latest && void pager.restart())
  onReturn(async () => {
    if (!latest || reloading) return
    await ask(...pagesToRefresh())
    // The user hasn't asked for this refresh, so a failure isn't shown: the old rows are still good.
    if (pager.rows.length) pager.failure = undefined
  }, useToday())

  /** Without rows, the list itself shows the failure. */
  async function tellOf(answer: Promise<void>) {
    await answer
    if (pager.failure && pager.rows.length) toast(reasonOf(pager.failure))
  }

  function reload(from: number, to = from) {
    const mine = (reloading = ask(from, to).finally(() => {
      if (reloading === mine) reloading = undefined
    }))
    return mine
  }

  /** Loads pages and shows them. Once another request has been sent, this one no longer changes anything. */
  async function ask(from: number, to = from) {
    const mine = ++latest
    const isLatest = () => mine === latest
    Object.assign(pager, { busy: true, failure: undefined })
    try {
      const pages = await loadPages(from, to, isLatest)
      if (isLatest()) show(from, pages)
    } catch (error) {
      if (!isLatest()) return
      if (meansEmpty(error)) {
        pager.ended = true
        if (from === first) pager.rows = []
      } else {
        pager.failure = error
        if (!isExpected(error)) reportError(error)
      }
    } finally {
      if (isLatest()) Object.assign(pager, { busy: false, slow: false })
    }
  }

  async function loadPages(from: number, to: number, isNeeded: () => boolean) {
    const pages: Page<Data, Row>[] = []
    const place = here ? await here.place() : NOWHERE
    try {
      for (let next = from; next <= to && isNeeded(); next++) pages.push(readPage(await load(next, place), options))
    } catch (error) {
      // If a later page is refused, keep those before it: the list may have become shorter, and many servers refuse a
      // page that is empty.
      if (!pages.length || !(error instanceof Refusal)) throw error
    }
    return pages
  }

  /** `from` decides where the pages go: they start the list anew, replace a part of it, or continue it. */
  function show(from: number, pages: Page<Data, Row>[]) {
    if (from === first) {
      Object.assign(pager, { rows: [], data: pages[0].data })
      received = 0
    } else if (from <= page) {
      const fresh = pages.flatMap(({ rows }) => rows)
      return replacePart(pager.rows, fresh, keyOf)
    }
    pages.forEach((next, at) => add(from + at, next))
  }

  function add(next: number, { list, rows }: Page<Data, Row>) {
    const known = new Set(pager.rows.map(keyOf))
    const fresh = rows.filter(row => keyOf(row) === undefined || !known.has(keyOf(row)))
    pager.rows.push(...fresh)
    page = next
    received += rows.length
    // If the server names the last page or the number of all rows, only that decides whether the list has ended. A page
    // without new rows need not be the last: new rows at the top may have pushed known ones onto it.
    const isEnd = isLast(list, page - first + 1, received) ?? (!fresh.length || rows.length < size)
    pager.ended = whole || !rows.length || isEnd
  }

  /**
   * Returns the first and the last page in view. If the list is short, a row has no key, or the view is unknown, returns
   * the first and the last loaded page.
   */
  function pagesToRefresh(): [from: number, to: number] {
    const loaded = page - first + 1
    const hasKeys = pager.rows.every(row => keyOf(row) !== undefined)
    const view = loaded > SHORT_LIST_PAGES && hasKeys ? look() : undefined
    if (!view) return [first, page]
    const pageOf = (row: number) => Math.min(page, first + Math.floor((row * loaded) / pager.rows.length))
    return [pageOf(view[0]), pageOf(view[1])]
  }

  return pager
}

interface Page<Data, Row> {
  /** The whole reply. */
  data: Data
  /** The part of it that contains the rows. */
  list: unknown
  rows: Row[]
}

function readPage<Data, List>(data: Data, { rows, row }: ListOptions<Data, List>): Page<Data, RowOf<List>> {
  const list = rows && typeof data === 'object' && data ? rows(data) : data
  const found = readRows<RowOf<List>>(list)
  return { data, list, rows: row ? (parseList(found as object[], row) as RowOf<List>[]) : found }
}

/** Replaces the part of a list that was refreshed: some of its rows may have been deleted, and others added. */
function replacePart<Row>(rows: Row[], fresh: Row[], keyOf: (row: Row) => unknown) {
  const keys = new Set(fresh.map(keyOf))
  const isKnown = (row: Row) => keys.has(keyOf(row))
  const start = rows.findIndex(isKnown)
  if (start >= 0) rows.splice(start, rows.findLastIndex(isKnown) + 1 - start, ...fresh)
}

const idOf = (row: unknown) => (isRecord(row) ? row.id : undefined)

/** Finds the rows in a reply. For an empty list, servers may send anything. */
export function readRows<Row>(list: unknown): Row[] {
  const rows: unknown[] = Array.isArray(list)
    ? list
    : isRecord(list)
      ? (rowNames.map(name => list[name]).find(Array.isArray) ?? [])
      : []
  return rows.filter(row => row != null) as Row[]
}

/** For endpoints that call the first page 0, but the second one 2. */
export const firstAsZero = (page: number) => (page === 1 ? 0 : page)

/** Converts the rows of a reply. Its other fields, such as the last page, stay. */
export const withRows = <List, Row>(list: List, read: (row: RowOf<List>) => Row): { data: Row[] } => ({
  ...list,
  data: readRows<RowOf<List>>(list).map(read),
})

interface RowsOf<Row> {
  data: Row[]
  last_page?: unknown
}

/**
 * Leaves out rows that weren't asked for, as some servers ignore a filter. If a page has no other rows, the next one is
 * loaded at once.
 */
export function onlyRows<Row>(load: (page: number) => Promise<RowsOf<Row>>, isMeant: (row: Row) => boolean) {
  return async function loadMeant(page: number): Promise<RowsOf<Row>> {
    const answer: RowsOf<Row> = withRows(await load(page), row => row)
    const data = answer.data.filter(isMeant)
    return data.length || !(page < Number(answer.last_page)) ? { ...answer, data } : loadMeant(page + 1)
  }
}

/** Whether this was the last page; undefined if the server doesn't say. */
function isLast(list: unknown, pages: number, received: number) {
  if (!isRecord(list)) return undefined
  const lastPage = list.last_page ?? list.lastPage ?? list.totalpage
  if (lastPage !== undefined) return pages >= Number(lastPage)
  const total = list.total ?? list.count
  return total === undefined ? undefined : received >= Number(total)
}
