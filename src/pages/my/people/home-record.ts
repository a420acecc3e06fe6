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
  fans_count: 0,
  follow_count: 0,
  /** Address of the picture that says it. */
  level: '',
  medal: 0,
  /** What is left in the calorie bank. */
  score: 0,
  /** Keeps a venue. */
  is_admin: false,
  /** 1 the user follows them. */
  is_follow: 0,
  is_pull_black: false,
}
export type HomeRecord = typeof NOBODY
