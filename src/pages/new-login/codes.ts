import { $api } from '@/core/api/addon'
import { accepted } from '@/core/reply'
import { toast } from '@/platform/dialogs'

/** Has a code sent to a phone and shows what the server says to it. Answers whether it is on its way. */
export async function sendCode(mobile: string, event: 'mobilelogin' | 'register' | 'resetpwd' | 'bindmobile') {
  const reply = await $api.getSmsSend({ mobile, event })
  toast(reply.msg)
  return accepted(reply)
}
