/** What the rating window tells the page below it. */
export const RATED_EVENT = 'send-report'
export interface Rating {
  type: '4'
  /** 0 to 5, as are the stars. */
  difficulty: number
  score: number
}

/** The first star goes out when it is tapped again. */
export const starsAfter = (tapped: number, shown: number) => (tapped === 1 && shown === 1 ? 0 : tapped)
