import { back, topPage, type Page } from '@/platform/pages'

/** Goes back from a page when its news has been read, unless the user has gone already. */
export async function leave(page: Page, pages: number) {
  await new Promise(resolve => setTimeout(resolve, 2000))
  if (topPage() === page) back(pages)
}
