import { statistics } from '@/core/shop/statistics'
import { toggleTo } from '@/core/api/toggle-to'
import type { Pager } from '@/ui/lists/paged-list'

type CounterName = keyof typeof statistics.state.dynamic

/** Removes favourites or followed shops from their list. While one is being removed, taps on it are ignored. */
export function useUnmark<Row extends { id: number }>(
  list: Pager<Row>,
  toggle: (id: number) => Promise<boolean>,
  count: CounterName,
) {
  const underWay = new Set<number>()

  return async (id: number) => {
    if (underWay.has(id)) return
    underWay.add(id)
    try {
      await toggleTo(false, () => toggle(id))
      statistics.add('dynamic', { [count]: -1 })
      list.rows = list.rows.filter(row => row.id !== id)
      await list.renew()
    } finally {
      underWay.delete(id)
    }
  }
}
