import { watch, type WatchSource } from 'vue'
import { useContent, type Content } from '@/ui/page/content'

export interface Matches<Row> {
  rows: Row[]
  /** Nothing matches what was asked for since: these are of before. */
  isOld: boolean
}

/** Records that match what somebody types, anew with every letter. Where none does, the former ones stay. */
export function useMatches<Row>(find: () => Promise<Row[]>, typed: WatchSource | WatchSource[]) {
  const matches: Content<Matches<Row>> = useContent(async () => {
    const rows = await find()
    const former = matches.data?.rows ?? []
    return rows.length ? { rows, isOld: false } : { rows: former, isOld: former.length > 0 }
  })
  watch(typed, () => void matches.load())
  return matches
}
