import { watch } from 'vue'
import { readHealthDocument, type HealthDocumentKind } from '@/core/api/ai-service'
import { inBackground } from '@/core/api/failures'

/** When a form is submitted, it waits this long for the text on its photo to be read. */
const READING_TIMEOUT_MS = 10_000

/**
 * Reads the text on the photo of a document as soon as it is uploaded, and again for each new photo. The returned
 * function waits for the text. If the photo can't be read, the text is empty: staff look at the photo anyway.
 */
export function useTextRecognition(address: () => string, type: HealthDocumentKind) {
  let reading: Promise<Record<string, string>> = Promise.resolve({})
  watch(address, url => (reading = url ? read(url, type) : Promise.resolve({})), { immediate: true })
  const unread = () => new Promise<Record<string, string>>(go => setTimeout(go, READING_TIMEOUT_MS, {}))
  return () => Promise.race([reading, unread()])
}

async function read(img_url: string, type: HealthDocumentKind): Promise<Record<string, string>> {
  const content = (await inBackground(() => readHealthDocument(img_url, type))) ?? {}
  return Object.fromEntries(Object.entries(content).map(([name, value]) => [name, String(value ?? '')]))
}
