import { v1 } from '@/core/api/v1'

/** Default values of the user's profile, as the servers send it. */
export const blankUser = {
  avatar: '',
  nickname: '',
  gender: 0,
  birthday: null as string | null,
  bio: '',
  province: '',
  city: '',
  area: '',
  street: '',
}
export type UserRecord = typeof blankUser

/** Converts the profile to the values of its form. */
export const toProfile = ({ avatar, nickname, gender, birthday, bio, province, city, area, street }: UserRecord) => ({
  avatar,
  nickname,
  gender: Number(gender),
  birthday,
  bio,
  address: province ? [province, city, area, street].filter(Boolean).join('-') : '',
})
export type Profile = ReturnType<typeof toProfile>

/** Saves the profile. The servers expect a space for an unknown birthday. */
export const saveProfile = (profile: Profile) => v1.profile({ ...profile, birthday: profile.birthday ?? ' ' })

/** Maximum length of a text field. A stored text that is longer isn't cut. */
export const maxLengthFor = (text: string, most: number) => Math.max(most, [...text].length)
