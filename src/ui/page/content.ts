import { onScopeDispose, shallowReactive, watch, type WatchSource } from 'vue'
import { isExpected, Refusal } from '@/core/failures'
import { busy, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onReturn, whileSeen } from '@/platform/pages'
import { useToday } from './clock'

/** A record that the servers have: what a page is about, or a part of it. */
export interface Content<Data> {
  data?: Data
  /** It takes so long that the user should see that it comes. */
  slow: boolean
  /** Why it did not come. */
  failure?: unknown
  load(): Promise<void>
}

/**
 * Asks for a record when the page opens, again whenever somebody comes back to it or a new day begins, and once the
 * network is there again. What is shown stays until the new answer is there, unless what it is `about` has changed: then it goes at once.
 * `<ContentView>` says the rest.
 */
export function useContent<Data>(ask: () => Promise<Data>, { about }: { about?: WatchSource } = {}) {
  let latest = 0
  const content: Content<NonNullable<Data>> = shallowReactive({
    slow: false,
    async load() {
      const mine = ++latest
      content.failure = undefined
      const slow = setTimeout(() => (content.slow = mine === latest), 300)
      try {
        const data = await ask()
        if (mine !== latest) return
        // Servers answer an empty text, too, for what is not there.
        if (data == null || data === '') throw new Refusal('没有找到这里的内容')
        content.data = data
      } catch (error) {
        if (mine !== latest) return
        content.failure = error
        if (error instanceof HttpFailure) addEventListener('online', tryAgain, { once: true })
        else if (!isExpected(error)) reportError(error)
        // What is shown may be gone, such as a meeting that was called off.
        else if (content.data && error instanceof Refusal) toast(error.message)
      } finally {
        clearTimeout(slow)
        if (mine === latest) content.slow = false
      }
    },
  })
  const tryAgain = () => {
    if (content.failure) void content.load()
  }
  void content.load()
  if (about)
    watch(about, () => {
      content.data = undefined
      void content.load()
    })
  onReturn(content.load, useToday())
  // Nobody reads what a closed page would ask for when the network is back.
  onScopeDispose(() => {
    latest++
    removeEventListener('online', tryAgain)
  }, true)
  return content
}

/**
 * The record, for a tap that depends on it: what has not come yet is no "no". It is asked for again, and the tap waits.
 *
 *     const { hasName } = await loaded(card)
 */
export async function loaded<Data>(content: Content<Data>): Promise<Data> {
  const isSeen = whileSeen()
  if (content.data === undefined) await content.load().finally(busy())
  // Whoever has left the page meanwhile wants nothing any more.
  if (content.data !== undefined && isSeen()) return content.data
  throw content.failure ?? new HttpFailure('request:fail abort')
}
