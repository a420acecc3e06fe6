import { reactive, watch, type WatchSource } from 'vue'
import { isExpected, meansEmpty, reasonOf, Refusal } from '@/core/api/failures'
import { isRecord, parseList } from '@/core/api/records'
import { toast } from '@/platform/dialogs'
import { onReturn } from '@/platform/pages'
import { useToday } from '@/ui/page/clock'
import type { CurrentPosition, PositionFields } from '@/ui/maps/current-position'

/** If more pages than this are loaded, only those in view are refreshed. */
const SHORT_LIST_PAGES = 3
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
  let page: number = first
  let received = 0
  let request = 0
  let firstPage: Promise<void> | undefined
  let look = (): InView => undefined

  async function ask(from: number, to = from, slowAfter?: number, isInPlace = false) {
    const mine = ++request
    const slow = slowAfter && setTimeout(() => (pager.slow = mine === request), slowAfter)
    Object.assign(pager, { busy: true, failure: undefined })
    try {
      const pages: Data[] = []
      const place = here ? await here.place() : NOWHERE
      try {
        for (let next = from; next <= to && mine === request; next++) pages.push(await load(next, place))
      } catch (error) {
        // If a later page is refused, keep those before it: the list may have become shorter, and many servers refuse a
        // page that is empty.
        if (!pages.length || !(error instanceof Refusal)) throw error
      }
      if (mine !== request) return
      if (isInPlace) putInPlace(pages.flatMap(rowsOf))
      else pages.forEach((data, at) => take(from + at, data))
    } catch (error) {
      if (mine !== request) return
      if (meansEmpty(error)) {
        pager.ended = true
        if (from === first) pager.rows = []
        return
      }
      pager.failure = error
      if (!isExpected(error)) reportError(error)
    } finally {
      clearTimeout(slow)
      if (mine === request) Object.assign(pager, { busy: false, slow: false })
    }
  }

  const listOf = (data: Data) => (options.rows && typeof data === 'object' && data ? options.rows(data) : data)
  const rowsOf = (data: Data) =>
    options.row ? (parseList(readRows<object>(listOf(data)), options.row) as Row[]) : readRows<Row>(listOf(data))

  /** Replaces the part of the list that was refreshed: some of its rows may have been deleted, and others added. */
  function putInPlace(fresh: Row[]) {
    const keys = new Set(fresh.map(keyOf))
    const isKnown = (row: Row) => keys.has(keyOf(row))
    const start = pager.rows.findIndex(isKnown)
    if (start >= 0) pager.rows.splice(start, pager.rows.findLastIndex(isKnown) + 1 - start, ...fresh)
  }

  /**
   * Refreshes only the pages in view. If the list is short, a row has no key, or the view is unknown, refreshes all
   * loaded pages.
   */
  function askForShown() {
    const loaded = page - first + 1
    const view = loaded > SHORT_LIST_PAGES && !pager.rows.some(row => keyOf(row) === undefined) ? look() : undefined
    if (!view) return ask(first, page)
    const [from, to] = view.map(row => Math.min(page, first + Math.floor((row * loaded) / pager.rows.length)))
    return ask(from, to, undefined, from > first)
  }

  function take(next: number, data: Data) {
    const list = listOf(data)
    const batch = rowsOf(data)
    const known = new Set(next === first ? [] : pager.rows.map(keyOf))
    const fresh = batch.filter(row => keyOf(row) === undefined || !known.has(keyOf(row)))
    received = (next === first ? 0 : received) + batch.length
    page = next
    if (next === first) pager.data = data
    if (next === first) pager.rows = fresh
    else pager.rows.push(...fresh)
    // If the server names the last page or the number of all rows, only that decides whether the list has ended. A page
    // without new rows need not be the last: new rows at the top may have pushed known ones onto it.
    const isEnd = isLast(list, next - first + 1, received) ?? (!fresh.length || batch.length < size)
    pager.ended = whole || !batch.length || isEnd
  }

  function askAgain(asked: Promise<void>) {
    const mine = (firstPage = asked.finally(() => {
      if (firstPage === mine) firstPage = undefined
    }))
    return mine
  }

  async function tellOf(answer: Promise<void>) {
    await answer
    if (pager.failure && pager.rows.length) toast(reasonOf(pager.failure))
  }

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
      if (!request) void pager.restart()
    },
    async more() {
      if (!request) return pager.restart()
      if (pager.busy) return
      // All rows are loaded, but their last refresh has failed: try that again.
      if (pager.ended) return pager.failure ? pager.renew() : undefined
      await ask(pager.rows.length ? page + 1 : first)
    },
    refresh: () => tellOf(firstPage ?? askAgain(ask(first))),
    // Sends a new request even if one is under way, as the reply to that may not contain the latest change yet.
    renew: () => tellOf(askAgain(askForShown())),
    isShownBy: shown => void (look = shown),
    async restart() {
      await askAgain(ask(first, first, 300))
      if (pager.failure) Object.assign(pager, { rows: [], ended: false })
    },
  }) as Pager<Row, Data>
  watch([options.watch ?? [], () => here?.late].flat(), () => request && void pager.restart())
  onReturn(async () => {
    if (!request || firstPage) return
    await askForShown()
    // The user hasn't asked for this refresh, so a failure isn't shown: the old rows are still good.
    if (pager.rows.length) pager.failure = undefined
  }, useToday())
  return pager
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
