import type { Page } from '@/platform/pages'

/** Goes back from a page when its news has been read. */
export async function leave(page: Page, pages: number) {
  await new Promise(resolve => setTimeout(resolve, 2000))
  page.back(pages)
}
