import { shallowRef } from 'vue'
import { accepted, type Reply } from '@/core/reply'
import type { HttpResponse } from '@/platform/http'

/** A part of a page that the servers fill. It stays as it was when they refuse or don't answer. */
export function useContent<Data>(first: Data, ask: () => Promise<HttpResponse<Reply<Data | null>>>) {
  const content = shallowRef(first)
  async function load() {
    const { data: reply } = await ask()
    if (accepted(reply)) content.value = reply.data ?? first
  }
  void load()
  return content
}
