/** Event with the user's rating, from the rating window to the page below it. */
export const RATED_EVENT = 'send-report'
export interface Rating {
  type: '4'
  /** 0 to 5 stars, like `score`. */
  difficulty: number
  score: number
}

/** The number of stars after a tap: a second tap on the first star clears it. */
export const starsAfter = (tapped: number, shown: number) => (tapped === 1 && shown === 1 ? 0 : tapped)
