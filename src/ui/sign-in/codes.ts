import { addon } from '@/core/api/addon'
import { toast } from '@/platform/dialogs'

/** Has a code sent to a phone, and shows what the server says to it. */
export async function sendCode(mobile: string, event: 'mobilelogin' | 'register' | 'resetpwd' | 'bindmobile') {
  const { msg } = await addon.getSmsSend.reply({ mobile, event })
  toast(msg)
}
