import { isLost } from '@/core/failures'
import type { Page } from '@/platform/pages'

/** Goes back from a page when its news has been read. */
export async function backOnceRead(page: Page, pages: number) {
  await new Promise(resolve => setTimeout(resolve, 2000))
  page.back(pages)
}

/** For what ends the very thing that a page is about: after a lost reply, the list below shows what has come of it. */
export function backIfLost<Answer>(back: Page['back'], answer: Promise<Answer>) {
  const isSent = navigator.onLine
  return answer.catch((error: unknown) => {
    if (isSent && isLost(error)) back()
    throw error
  })
}
