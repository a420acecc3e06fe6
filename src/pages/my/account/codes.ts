import { v1 } from '@/core/api/v1'
import { reasonOf, Refusal } from '@/core/api/failures'
import { toast } from '@/platform/dialogs'
import { twoDigits } from '@/ui/page/clock'

/** Text of the button that sends a code, during the countdown until it can be tapped again. */
export const waitText = (seconds: number) => `发送验证码(${twoDigits(seconds)})`

/** Sends a code to the user's present or new number. Returns false if that fails, so that no countdown begins. */
export async function sendReplaceCode(mobile: string) {
  if (!mobile) return false
  try {
    toast((await v1.setReplaceMobileSend.reply({ mobile })).msg, { icon: 'success' })
    return true
  } catch (error) {
    if (!(error instanceof Refusal)) throw error
    toast(reasonOf(error))
    return false
  }
}
