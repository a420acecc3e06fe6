import { v1 } from '@/core/api/v1'
import { reasonOf, Refusal } from '@/core/failures'
import { toast } from '@/platform/dialogs'
import { twoDigits } from '@/ui/page/clock'

/** The label of a button that has sent a code. */
export const waitText = (seconds: number) => `发送验证码(${twoDigits(seconds)})`

/** Sends a code to a number, the present one or the next. Answers false when none went out: nobody need wait then. */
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
