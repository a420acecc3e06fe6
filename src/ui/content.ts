import { shallowRef } from 'vue'
import { accepted, isQuiet, type Reply } from '@/core/reply'
import type { HttpResponse } from '@/platform/http'
import { onShow } from '@/platform/pages'

/**
 * A part of a page that the servers fill: asked for when the page shows, until it is there, or every time.
 * It stays as it was when they refuse, or until the network is back.
 */
export function useContent<Data>(
  first: Data,
  ask: () => Promise<HttpResponse<Reply<Data | null>>>,
  { everyShow = false } = {},
) {
  const content = shallowRef(first)
  let isThere = false
  async function load() {
    try {
      const { data: reply } = await ask()
      if (!accepted(reply)) return
      isThere = true
      content.value = reply.data ?? content.value
    } catch (error) {
      if (!isQuiet(error)) throw error
      addEventListener('online', load, { once: true })
    }
  }
  onShow(() => {
    if (everyShow || !isThere) void load()
  })
  return content
}
