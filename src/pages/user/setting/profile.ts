import { shopUser } from '@/core/shop/user'
import { useDraft } from '@/platform/pages'

/** By the session's numbers. */
export const GENDERS = ['', '男', '女']

/** What somebody may change of themselves, as it stands now. */
export function useProfile() {
  const { username, nickname, gender, birthday } = shopUser.value
  return useDraft({ username, nickname, gender: GENDERS[gender] ?? '', birthday })
}
