import { watch } from 'vue'
import { readPaper, type PaperKind } from '@/core/ai-service'
import { inBackground } from '@/core/failures'

/** So long (ms) a paper waits to be read when it is handed in. */
const PATIENCE = 10_000

/**
 * Reads what stands on the photo of a paper, as soon as it is stored. Each photo is read anew, and one that can't be read
 * says nothing: staff look at it anyway.
 */
export function useReading(address: () => string, type: PaperKind) {
  let reading: Promise<Record<string, string>> = Promise.resolve({})
  watch(address, url => (reading = url ? read(url, type) : Promise.resolve({})), { immediate: true })
  const unread = () => new Promise<Record<string, string>>(go => setTimeout(go, PATIENCE, {}))
  return () => Promise.race([reading, unread()])
}

async function read(img_url: string, type: PaperKind): Promise<Record<string, string>> {
  const content = (await inBackground(() => readPaper(img_url, type))) ?? {}
  return Object.fromEntries(Object.entries(content).map(([name, value]) => [name, String(value ?? '')]))
}
