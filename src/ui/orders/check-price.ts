import { toast } from '@/platform/dialogs'
import { createOnTopCheck } from '@/platform/pages'
import type { Content } from '@/ui/page/content'

/**
 * Loads the price again before something is ordered, and returns whether it is still the one that the user was shown.
 * Also returns false if the user has left the page meanwhile.
 */
export async function checkPrice(content: Content<unknown>, price: () => unknown) {
  const isSeen = createOnTopCheck()
  const shown = Number(price())
  await content.load()
  if (content.failure) throw content.failure
  if (!isSeen()) return false
  const isSame = Number(price()) === shown
  if (!isSame) toast('价格有变化，请确认后再提交')
  return isSame
}
