/** Default values of a user's profile, with fields that only the user's own page needs. */
export const BLANK_PROFILE = {
  nickname: '',
  avatar: '',
  /** 1 male, 2 female. */
  gender: 0,
  bio: '',
  province: '',
  city: '',
  area: '',
  street: '',
  /** Phone numbers of the city's customer service. */
  phone: [] as string[],
  // Counts that the servers leave out are unknown, not 0.
  /** Number of the user's posts, in spite of the field's name. */
  follow: undefined as number | undefined,
  fans_count: undefined as number | undefined,
  follow_count: undefined as number | undefined,
  /** Address of the picture of the user's level. */
  level: '',
  medal: undefined as number | undefined,
  /** Points in the calorie bank. */
  score: undefined as number | undefined,
  /** Whether the user manages a venue. */
  is_admin: false,
  /** 1 if the signed-in user follows this one. */
  is_follow: 0,
  is_pull_black: false,
}
export type HomeRecord = typeof BLANK_PROFILE
