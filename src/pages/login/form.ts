import { mobileNumberRule } from '@/core/form-rules'
import { toast } from '@/platform/dialogs'
import { sendCode } from '@/ui/sign-in/codes'

/** Tells the user the first thing that is wrong with a form; answers whether there was none. */
export function passes(...rules: [holds: unknown, message: string][]) {
  const fault = rules.find(([holds]) => !holds)
  if (fault) toast(fault[1])
  return !fault
}

/** For the button beside a code: it waits once a code has been asked for, whatever the server said. */
export async function askForCode(mobile: string, event: 'mobilelogin' | 'register' | 'resetpwd') {
  if (!passes([mobileNumberRule.test(mobile), '手机号码格式不正确！'])) return false
  await sendCode(mobile, event)
  return true
}
