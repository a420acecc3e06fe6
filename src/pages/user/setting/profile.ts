import { watch } from 'vue'
import { shopUser } from '@/core/shop/user'
import { useDraft } from '@/platform/pages'

/** By the session's numbers. */
export const GENDERS = ['', '男', '女']

function profileNow() {
  const { username, nickname, gender, birthday } = shopUser.value
  return { username, nickname, gender: GENDERS[gender] ?? '', birthday }
}

/** What somebody may change of themselves. After a sign-in on a slow network the page is there before it. */
export function useProfile() {
  const profile = useDraft(profileNow())
  watch(
    () => shopUser.value.id,
    () => Object.assign(profile, profileNow()),
  )
  return profile
}
