import { watch } from 'vue'
import { shopUser } from '@/core/shop/user'
import { useDraft } from '@/platform/pages'

/** By the session's numbers. */
export const GENDERS = ['', '男', '女']

function profileNow() {
  const { username, nickname, gender, birthday } = shopUser.value
  return { username, nickname, gender: GENDERS[gender] ?? '', birthday }
}

/** What somebody may change of themselves. Who opens the page as a guest signs in above it. */
export function useProfile() {
  const profile = useDraft(profileNow())
  watch(
    () => shopUser.value.id,
    () => Object.assign(profile, profileNow()),
  )
  return profile
}
