import { session } from '@/core/session'
import { useDraft } from '@/platform/pages'

/** What somebody may change of themselves, as it stands now. */
export function useProfile() {
  const { username = '', nickname = '', gender, birthday = '' } = session.vuex_user
  return useDraft({ username, nickname, gender: ['', '男', '女'][gender ?? 0] ?? '', birthday })
}
