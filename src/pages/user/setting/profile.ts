import { watch } from 'vue'
import { shopUser } from '@/core/shop/user'
import { useDraft } from '@/platform/pages'

/** Names of the genders by their number in the session. */
export const GENDERS = ['', '男', '女']

function profileNow() {
  const { username, nickname, gender, birthday } = shopUser.value
  return { username, nickname, gender: GENDERS[gender] ?? '', birthday }
}

/** The profile fields that the user can edit. They are read again after a sign-in, as a guest may open the page. */
export function useProfile() {
  const profile = useDraft(profileNow())
  watch(
    () => shopUser.value.id,
    () => Object.assign(profile, profileNow()),
  )
  return profile
}
