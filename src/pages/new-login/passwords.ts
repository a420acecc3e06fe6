import { $api } from '@/core/api/addon'
import { admit, success } from '@/core/sign-in'

export const isLongEnough = (password: string) => password.length >= 6

/** The account is a phone number or an e-mail address. */
export async function signInByPassword(account: string, password: string) {
  if (admit(await $api.goLogin<{ token: string } | null>({ account, password }))) await success()
}
