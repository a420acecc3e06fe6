import type { DraftFile } from '@/ui/forms/upload'

/** The user's review of one line of an order. */
export interface Review {
  /** Good, middling or poor, as an index in `verdicts`. */
  state: number
  comment: string
  files: DraftFile[]
}
export const emptyReview: Review = { state: 0, comment: '', files: [] }
export const verdicts = ['好评', '中评', '差评'].map((text, key) => ({ key, text }))
