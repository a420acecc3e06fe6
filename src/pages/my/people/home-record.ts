/** Somebody as the others see them, and what belongs to their own page. */
export const NOBODY = {
  nickname: '',
  avatar: '',
  /** 1 male, 2 female. */
  gender: 0,
  bio: '',
  province: '',
  city: '',
  area: '',
  street: '',
  /** Of the city's customer service. */
  phone: [] as string[],
  // A figure that the servers leave out is not known, and no zero.
  /** How much they have posted. */
  follow: undefined as number | undefined,
  fans_count: undefined as number | undefined,
  follow_count: undefined as number | undefined,
  /** Address of the picture that says it. */
  level: '',
  medal: undefined as number | undefined,
  /** What is left in the calorie bank. */
  score: undefined as number | undefined,
  /** Keeps a venue. */
  is_admin: false,
  /** 1 the user follows them. */
  is_follow: 0,
  is_pull_black: false,
}
export type HomeRecord = typeof NOBODY
