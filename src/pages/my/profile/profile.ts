import { v1 } from '@/core/api/v1'

/** What the servers tell of the user's profile. */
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

/** The same as a form has it. */
export const toProfile = ({ avatar, nickname, gender, birthday, bio, province, city, area, street }: UserRecord) => ({
  avatar,
  nickname,
  gender: Number(gender),
  birthday,
  bio,
  address: province ? [province, city, area, street].filter(Boolean).join('-') : '',
})
export type Profile = ReturnType<typeof toProfile>

/** A blank stands for a birthday that nobody has told. */
export const saveProfile = (profile: Profile) => v1.profile({ ...profile, birthday: profile.birthday ?? ' ' })

/** No more signs than these can be typed; a longer text that is there already stays whole. */
export const roomFor = (text: string, most: number) => Math.max(most, [...text].length)
