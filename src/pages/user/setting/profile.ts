import { shopUser } from '@/core/shop/user'
import { useDraft } from '@/platform/pages'

/** What somebody may change of themselves, as it stands now. */
export function useProfile() {
  const { username, nickname, gender, birthday } = shopUser.value
  return useDraft({ username, nickname, gender: ['', '男', '女'][gender] ?? '', birthday })
}
