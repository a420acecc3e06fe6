import { watch } from 'vue'
import { plainPost } from '@/core/ai-service'
import { inBackground } from '@/core/failures'
import { isRecord } from '@/core/records'
import { session } from '@/core/session'

/** Of a test report, and of a vaccination record. */
export type PaperKind = 1 | 2

/**
 * Reads what stands on the photo of a paper, as soon as it is stored. Each photo is read anew, and one that can't be read
 * says nothing: staff look at it anyway.
 */
export function useReading(address: () => string, type: PaperKind) {
  let reading: Promise<Record<string, string>> = Promise.resolve({})
  watch(address, url => (reading = url ? read(url, type) : Promise.resolve({})), { immediate: true })
  return () => reading
}

async function read(img_url: string, type: PaperKind): Promise<Record<string, string>> {
  const { user_id } = session.vuex_user
  const reply = await inBackground(() =>
    plainPost<{ content?: unknown } | null>('recognize_character/getDataCommon', { user_id, img_url, type }),
  )
  const content = reply?.data?.content
  if (!isRecord(content)) return {}
  return Object.fromEntries(Object.entries(content).map(([name, value]) => [name, String(value ?? '')]))
}
