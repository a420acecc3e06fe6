import type { KeptFile } from '@/ui/forms/upload'

/** What somebody says of one line of their order. */
export interface Review {
  /** The verdict, by its place. */
  state: number
  comment: string
  files: KeptFile[]
}
export const emptyReview: Review = { state: 0, comment: '', files: [] }
export const verdicts = ['好评', '中评', '差评'].map((text, key) => ({ key, text }))
