import { computed, nextTick, reactive, ref } from 'vue'
import { describe, expect, it, vi, type Mock } from 'vitest'
import { Refusal } from '@/core/api/failures'
import type { CurrentPosition, PositionFields } from '@/ui/maps/current-position'
import { onlyRows, usePagedList } from './paged-list'

type Id = { id: number }
const rows = (...ids: number[]): Id[] => ids.map(id => ({ id }))
const ids = (list: { rows: Id[] }) => list.rows.map(row => row.id)
/** Numbers of the requested pages, in the order of the requests. */
const asked = (load: Mock<(page: number) => unknown>) => load.mock.calls.map(([page]) => page)

/** Fakes a server whose replies wait until the test calls `answer`. */
function answers<Data>() {
  const waiting: ((data: Data) => void)[] = []
  const load = vi.fn(
    (page: number) => new Promise<Data>(resolve => (waiting[load.mock.calls.length - 1] = resolve) && page),
  )
  return { load, answer: async (call: number, data: Data) => (waiting[call](data), await new Promise(setImmediate)) }
}

describe('a paged list', () => {
  it.each([
    ['the number of the last page', (page: number) => ({ data: rows(page), current_page: page, last_page: 2 }), 2],
    ['the number of the last page in another field', (page: number) => ({ datas: rows(page), lastPage: 3 }), 3],
    ['the total number of rows', (page: number) => ({ rows: rows(page * 2, page * 2 + 1), total: 4 }), 2],
    ['the total number of rows in another field', (page: number) => ({ items: rows(page), count: 3 }), 3],
    ['a page without rows', (page: number) => (page < 3 ? rows(page) : []), 3],
    ['a text in place of a list', () => '没有数据', 1],
    ['a page with the same rows as the one before', () => rows(1, 2), 2],
    ['an empty reply', () => null, 1],
  ])('recognises its end by %s', async (_, answer, pages) => {
    const load = vi.fn(async (page: number) => answer(page))
    const list = usePagedList(load)
    for (let tries = 0; tries < 6; tries++) await list.more()
    expect(asked(load)).toEqual(Array.from({ length: pages }, (_, at) => at + 1))
    expect(list.ended).toBe(true)
  })

  it('supports servers that count pages from 0', async () => {
    const load = vi.fn(async (page: number) => ({ ranking: { data: page ? rows(3) : rows(1, 2) }, mine: { place: 7 } }))
    const list = usePagedList(load, { first: 0, size: 2, rows: data => data.ranking })
    await list.more()
    expect([list.ended, list.data?.mine.place]).toEqual([false, 7])
    await list.more()
    expect([ids(list), list.ended]).toEqual([[1, 2, 3], true])
  })

  it('ignores a late reply for an earlier filter', async () => {
    const filter = ref('a')
    const { load, answer } = answers<Id[]>()
    const list = usePagedList(load, { watch: filter })
    list.start()
    filter.value = 'b'
    await nextTick()
    await answer(1, rows(20))
    await answer(0, rows(10))
    expect([ids(list), list.busy]).toEqual([[20], false])
  })

  it("sends only one request if the filter changes while the list waits for the phone's position", async () => {
    const filter = ref('a')
    let tell: (place: PositionFields) => void
    const settled = new Promise<PositionFields>(resolve => (tell = resolve))
    const here: CurrentPosition = reactive({ lng: '', lat: '', isSlow: false, late: 0, place: () => settled })
    const load = vi.fn(async (_page: number, { lng }: PositionFields) => [{ id: `${filter.value} ${lng}` }])
    const list = usePagedList(load, { watch: filter, here })
    list.start()
    for (filter.value of ['b', 'c']) await nextTick()
    tell!({ lng: 122, lat: 31 })
    await vi.waitFor(() => expect(list.rows).toEqual([{ id: 'c 122' }]))
    expect(load).toHaveBeenCalledOnce()
    here.late++
    await vi.waitFor(() => expect(load).toHaveBeenCalledTimes(2))
  })

  it('still shows its rows during a refresh', async () => {
    const { load, answer } = answers<Id[]>()
    const list = usePagedList(load)
    list.start()
    void list.refresh()
    await answer(0, rows(1))
    void list.more()
    void list.refresh()
    expect(ids(list)).toEqual([1])
    await answer(2, rows(5, 6))
    await answer(1, rows(2))
    expect([ids(list), asked(load)]).toEqual([
      [5, 6],
      [1, 2, 1],
    ])
  })

  it('after a change of its rows, ignores the reply to an earlier request', async () => {
    const { load, answer } = answers<Id[]>()
    const list = usePagedList(load)
    list.start()
    void list.renew()
    await answer(1, rows(2))
    await answer(0, rows(1, 2))
    expect(ids(list)).toEqual([2])
  })

  it('refreshes all loaded pages if there are only a few', async () => {
    let round = 0
    const load = vi.fn(async (page: number) => ({ data: rows(page * 10 + round), last_page: 3 }))
    const list = usePagedList(load)
    await list.more()
    await list.more()
    round = 1
    await list.renew()
    expect([ids(list), list.ended]).toEqual([[11, 21], false])
    await list.more()
    expect(ids(list)).toEqual([11, 21, 31])
  })

  it('refreshes only the pages in view if many are loaded', async () => {
    let feed = Array.from({ length: 100 }, (_, at) => ({ id: at, likes: 0 }))
    const load = vi.fn(async (page: number) => ({ data: feed.slice(page * 10 - 10, page * 10), last_page: 10 }))
    const list = usePagedList(load)
    for (let page = 0; page < 10; page++) await list.more()
    load.mockClear()
    list.isShownBy(() => [41, 52])
    // One row is new at the top, and one was deleted.
    feed = [{ id: 100, likes: 1 }, ...feed.filter(({ id }) => id !== 45).map(row => ({ ...row, likes: 1 }))]
    await list.renew()
    expect(asked(load)).toEqual([5, 6])
    expect([new Set(ids(list)).size, ids(list).includes(45), list.rows.length]).toEqual([99, false, 99])
    expect([list.rows[42].likes, list.rows[80].likes, list.ended]).toEqual([1, 0, true])
  })

  it('can still load the next page after a row was removed', async () => {
    const list = usePagedList(async page => ({ data: rows(page, page + 10), last_page: 2 }))
    const shown = computed(() => ids(list))
    await list.more()
    list.rows = list.rows.filter(({ id }) => id !== 1)
    expect(shown.value).toEqual([11])
    await list.more()
    expect(shown.value).toEqual([11, 2, 12])
  })

  it('loads all pages that the servers report, even if a page contains no new rows', async () => {
    const pages = [rows(1, 2), rows(1, 2), rows(3)]
    const list = usePagedList(async page => ({ data: pages[page - 1], last_page: 3 }))
    for (let tries = 0; tries < 3; tries++) await list.more()
    expect([ids(list), list.ended]).toEqual([[1, 2, 3], true])
  })

  it('loads the next page at once if all rows of a page are filtered out', async () => {
    const pages = [rows(1, 3), rows(2, 5), rows(7)]
    const load = async (page: number) => ({ data: pages[page - 1], last_page: 3 })
    const list = usePagedList(onlyRows(load, ({ id }) => id % 2 === 0))
    await list.more()
    expect([ids(list), list.ended]).toEqual([[2], false])
    for (let tries = 0; tries < 2; tries++) await list.more()
    expect([ids(list), list.ended]).toEqual([[2], true])
  })

  it('shows two rows with the same id if they are of different kinds', async () => {
    const pages = [
      [{ id: 103, kind: 1 }],
      [
        { id: 103, kind: 2 },
        { id: 103, kind: 1 },
      ],
    ]
    const key = ({ id, kind }: { id: number; kind: number }) => `${kind}-${id}`
    const list = usePagedList(async page => ({ data: pages[page - 1], last_page: 2 }), { key })
    await list.more()
    await list.more()
    expect(list.rows.map(list.keyOf)).toEqual(['1-103', '2-103'])
  })

  it('reports why a page could not be loaded, and retries the same page', async () => {
    let refuse = true
    const list = usePagedList(async page =>
      page === 2 && refuse ? Promise.reject(new Refusal('没有权限')) : rows(page),
    )
    await list.more()
    await list.more()
    expect([ids(list), list.failure, list.ended]).toEqual([[1], new Refusal('没有权限'), false])
    refuse = false
    await list.more()
    expect([ids(list), list.failure]).toEqual([[1, 2], undefined])
  })

  it('treats the refusal “no data” as an empty list, also after the last row was deleted', async () => {
    let here: Id[] = []
    const list = usePagedList(async () => (here.length ? here : Promise.reject(new Refusal('暂无数据'))))
    for (const [now, ask] of [
      [[], list.more],
      [rows(1), list.renew],
      [[], list.renew],
    ] as const) {
      here = [...now]
      await ask()
      expect([ids(list), list.ended]).toEqual([now.map(({ id }) => id), !now.length])
    }
  })

  it('loads its only page again if the user retries after a failed refresh', async () => {
    const filter = ref(1)
    let refuse = false
    const list = usePagedList(async () => (refuse ? Promise.reject(new Refusal('没有权限')) : rows(filter.value)), {
      whole: true,
      watch: filter,
    })
    await list.more()
    for (const change of [() => list.renew(), () => filter.value++]) {
      refuse = true
      await change()
      await vi.waitFor(() => expect(list.failure).toBeDefined())
      refuse = false
      await list.more()
      expect([ids(list), list.failure, list.ended]).toEqual([[filter.value], undefined, true])
    }
  })
})
