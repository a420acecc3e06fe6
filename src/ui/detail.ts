import { shallowReactive } from 'vue'
import { dataOf, Refusal, type DataOf } from '@/core/answers'
import { isQuiet } from '@/core/reply'
import { reasonOf } from './paged-list'

/** The one record that a page is about. */
export interface Detail<Data> {
  data?: Data
  /** It takes so long that the user should see that it comes. */
  slow: boolean
  /** Why it did not come. */
  failure: string
  load(): Promise<void>
}

export function useDetail<Answer>(ask: () => Promise<Answer>) {
  const detail: Detail<NonNullable<DataOf<Answer>>> = shallowReactive({
    data: undefined,
    slow: false,
    failure: '',
    async load() {
      detail.failure = ''
      const slow = setTimeout(() => (detail.slow = true), 300)
      try {
        const data = dataOf(await ask())
        // Servers answer an empty text, too, for what is not there.
        if (!data) throw new Refusal()
        detail.data = data
      } catch (error) {
        detail.failure = reasonOf(error)
        if (isQuiet(error)) addEventListener('online', tryAgain, { once: true })
        else if (!(error instanceof Refusal)) reportError(error)
      } finally {
        clearTimeout(slow)
        detail.slow = false
      }
    },
  })
  const tryAgain = () => {
    if (detail.failure) void detail.load()
  }
  void detail.load()
  return detail
}
