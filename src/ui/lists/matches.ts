import { watch, type WatchSource } from 'vue'
import { meansEmpty } from '@/core/failures'
import type { Here, Place } from '@/ui/maps/here'
import { useContent, type Content } from '@/ui/page/content'
import { readRows } from './paged-list'

export interface Matches<Row> {
  rows: Row[]
  /** Nothing matches what was asked for since: these are of before. */
  isOld: boolean
}

/**
 * Records that match what somebody types, anew with every letter. Where none does, the former ones stay. With `here`
 * they are looked for from where the phone is, once that is known.
 */
export function useMatches<Row>(
  find: (place: Place) => Promise<{ data: Row[] }>,
  typed: WatchSource | WatchSource[],
  here?: Here,
) {
  let isWaiting = false
  const matches: Content<Matches<Row>> = useContent(async () => {
    isWaiting = true
    const place = (await here?.place()) ?? { lng: '', lat: '' }
    isWaiting = false
    const rows = readRows<Row>(await find(place).catch(noneIfSaid))
    const former = matches.data?.rows ?? []
    return rows.length ? { rows, isOld: false } : { rows: former, isOld: former.length > 0 }
  })
  // What waits for the place will ask for what is typed by then.
  watch([typed, () => here?.late].flat(), () => isWaiting || void matches.load())
  return matches
}

function noneIfSaid(error: unknown) {
  if (!meansEmpty(error)) throw error
}
