import { statistics } from '@/core/shop/statistics'
import { toggleTo } from '@/core/turn'
import type { Pager } from '@/ui/lists/paged-list'

type Counted = keyof typeof statistics.state.dynamic

/** Takes what somebody keeps in sight off its list: one request a row, whatever else is tapped meanwhile. */
export function useUnmark<Row extends { id: number }>(
  list: Pager<Row>,
  toggle: (id: number) => Promise<boolean>,
  count: Counted,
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
