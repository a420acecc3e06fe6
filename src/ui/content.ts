import { shallowRef } from 'vue'
import { accepted, isQuiet, type Reply } from '@/core/reply'
import type { HttpResponse } from '@/platform/http'

/** A part of a page that the servers fill. It stays as it was when they refuse, or until the network is back. */
export function useContent<Data>(first: Data, ask: () => Promise<HttpResponse<Reply<Data | null>>>) {
  const content = shallowRef(first)
  async function load() {
    try {
      const { data: reply } = await ask()
      if (accepted(reply)) content.value = reply.data ?? first
    } catch (error) {
      if (!isQuiet(error)) throw error
      addEventListener('online', load, { once: true })
    }
  }
  void load()
  return content
}
