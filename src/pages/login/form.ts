import { mobileNumberRule } from '@/core/values/form-rules'
import { toast } from '@/platform/dialogs'
import { sendCode } from '@/ui/sign-in/codes'

/** Returns whether all rules hold. If not, shows the message of the first rule that is broken. */
export function passes(...rules: [holds: unknown, message: string][]) {
  const fault = rules.find(([holds]) => !holds)
  if (fault) toast(fault[1])
  return !fault
}

/** Sends a code by text message. Returns false if the number is wrong: the button then starts no countdown. */
export async function askForCode(mobile: string, event: 'mobilelogin' | 'register' | 'resetpwd') {
  if (!passes([mobileNumberRule.test(mobile), '手机号码格式不正确！'])) return false
  await sendCode(mobile, event)
  return true
}
