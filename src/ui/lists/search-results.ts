import { watch, type WatchSource } from 'vue'
import { meansEmpty } from '@/core/api/failures'
import type { CurrentPosition, PositionFields } from '@/ui/maps/current-position'
import { useContent, type Content } from '@/ui/page/content'
import { readRows } from './paged-list'

export interface FoundRows<Row> {
  rows: Row[]
  /** Whether the rows are those of an earlier search, because the latest one has found nothing. */
  isOld: boolean
}

/**
 * Searches again after every letter that the user types. If nothing matches, the former rows stay. With `here`, the
 * search also uses the phone's position, once that is known.
 */
export function useSearchResults<Row>(
  find: (place: PositionFields) => Promise<{ data: Row[] }>,
  typed: WatchSource | WatchSource[],
  here?: CurrentPosition,
) {
  let isWaiting = false
  const results: Content<FoundRows<Row>> = useContent(async () => {
    isWaiting = true
    const place = (await here?.place()) ?? { lng: '', lat: '' }
    isWaiting = false
    const rows = readRows<Row>(await find(place).catch(noneIfSaid))
    const former = results.data?.rows ?? []
    return rows.length ? { rows, isOld: false } : { rows: former, isOld: former.length > 0 }
  })
  // If a search still waits for the position, don't start another: it will use the latest text anyway.
  watch([typed, () => here?.late].flat(), () => isWaiting || void results.load())
  return results
}

function noneIfSaid(error: unknown) {
  if (!meansEmpty(error)) throw error
}
