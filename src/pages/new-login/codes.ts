import { $api } from '@/core/api/addon'
import { accepted } from '@/core/reply'
import { toast } from '@/platform/dialogs'
import { topPage } from '@/platform/pages'

/**
 * Has a code sent to a phone and shows what the server says to it. Answers whether to ask for the code now:
 * it is on its way, and the user has not turned to another page meanwhile.
 */
export async function sendCode(mobile: string, event: 'mobilelogin' | 'register' | 'resetpwd' | 'bindmobile') {
  const page = topPage()
  const reply = await $api.getSmsSend({ mobile, event })
  toast(reply.msg)
  return accepted(reply) && topPage() === page
}
