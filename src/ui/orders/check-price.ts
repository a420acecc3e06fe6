import { toast } from '@/platform/dialogs'
import { whileSeen } from '@/platform/pages'
import type { Content } from '@/ui/page/content'

/**
 * Whether somebody will pay what they were shown: the servers are asked anew before anything is ordered. Whoever has left
 * the page meanwhile orders nothing either.
 */
export async function checkPrice(content: Content<unknown>, price: () => unknown) {
  const isSeen = whileSeen()
  const shown = Number(price())
  await content.load()
  if (content.failure) throw content.failure
  if (!isSeen()) return false
  const isSame = Number(price()) === shown
  if (!isSame) toast('价格有变化，请确认后再提交')
  return isSame
}
