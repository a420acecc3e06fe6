import { isLost } from '@/core/failures'
import type { Page } from '@/platform/pages'

/** Goes back after two seconds, once the user has read the page's message. */
export async function backOnceRead(page: Page, pages: number) {
  await new Promise(resolve => setTimeout(resolve, 2000))
  page.back(pages)
}

/**
 * For actions that remove what the page shows, such as deleting a photo. If the reply gets lost, goes back to the list,
 * where the user sees whether it has worked.
 */
export function backIfLost<Answer>(back: Page['back'], answer: Promise<Answer>) {
  const isSent = navigator.onLine
  return answer.catch((error: unknown) => {
    if (isSent && isLost(error)) back()
    throw error
  })
}
