/** Somebody as the others see them, and what belongs to their own page. */
export interface HomeRecord {
  nickname: string
  avatar: string
  /** 1 male, 2 female. */
  gender: number
  bio: string
  province: string
  city: string
  area: string
  street: string | null
  /** Of the city's customer service. */
  phone: string[]
  fans_count: number
  follow_count: number
  /** Address of the picture that says it. */
  level: string
  medal: number
  /** What is left in the calorie bank. */
  score: number
  /** Keeps a venue. */
  is_admin: boolean
  /** 1 the user follows them. */
  is_follow: number
  is_pull_black: boolean
}
