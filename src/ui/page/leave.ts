import { HttpFailure } from '@/platform/http'
import type { Page } from '@/platform/pages'

/** Goes back from a page when its news has been read. */
export async function leave(page: Page, pages: number) {
  await new Promise(resolve => setTimeout(resolve, 2000))
  page.back(pages)
}

/** For what ends the very thing that a page is about: after a lost reply, the list below shows what has come of it. */
export const backIfLost = <Answer>(back: Page['back'], answer: Promise<Answer>) =>
  answer.catch((error: unknown) => {
    if (error instanceof HttpFailure) back()
    throw error
  })
