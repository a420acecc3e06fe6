import { onScopeDispose, shallowReactive, watch, type WatchSource } from 'vue'
import { isExpected, Refusal } from '@/core/api/failures'
import { busy, toast } from '@/platform/dialogs'
import { HttpFailure } from '@/platform/http'
import { onReturn, createOnTopCheck } from '@/platform/pages'
import { useToday } from './clock'

/** A record from the servers that a page, or a part of it, shows. */
export interface Content<Data> {
  data?: Data
  /** Whether loading takes so long that the user should see it. */
  slow: boolean
  /** The error, if the last loading failed. */
  failure?: unknown
  load(): Promise<void>
}

/**
 * Loads a record when the page opens, again whenever the user returns to it or a new day begins, and after a network
 * failure once the phone is online. The old record stays until the new one has arrived, but is removed at once when
 * `about` changes. `<ContentView>` shows all of this.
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
        // For a record that doesn't exist, some servers send an empty text.
        if (data == null || data === '') throw new Refusal('没有找到这里的内容')
        content.data = data
      } catch (error) {
        if (mine !== latest) return
        content.failure = error
        if (error instanceof HttpFailure) addEventListener('online', tryAgain, { once: true })
        else if (!isExpected(error)) reportError(error)
        // The page still shows the old record, which may no longer exist, such as a cancelled meeting. So the user is
        // told.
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
  // A closed page must not load again when the phone is back online.
  onScopeDispose(() => {
    latest++
    removeEventListener('online', tryAgain)
  }, true)
  return content
}

/**
 * Returns the record, for a tap that depends on it. If it is not there yet, loads it again while the user waits.
 *
 *     const { hasName } = await loaded(card)
 */
export async function loaded<Data>(content: Content<Data>): Promise<Data> {
  const isSeen = createOnTopCheck()
  if (content.data === undefined) await content.load().finally(busy())
  // If the user has left the page meanwhile, the tap has no effect.
  if (content.data !== undefined && isSeen()) return content.data
  throw content.failure ?? new HttpFailure('request:fail abort')
}
