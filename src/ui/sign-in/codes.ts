import { addon } from '@/core/api/addon'
import { toast } from '@/platform/dialogs'

/** Asks the server to send a code to a phone, and shows the server's message. */
export async function sendCode(mobile: string, event: 'mobilelogin' | 'register' | 'resetpwd' | 'bindmobile') {
  const { msg } = await addon.getSmsSend.reply({ mobile, event })
  toast(msg)
}
