import { readRecord } from '@/platform/pages'

/** What a hosted page wants to be filmed: the app passes on what it doesn't know. */
export interface Attempt {
  /** In minutes. */
  recording_time?: number | string
  active_id?: number | string
  /** Of the project. */
  id?: number | string
  title?: string
  /** Path of the film. */
  videoUrl?: string
}

export const readAttempt = (text?: string) => readRecord<Attempt>(text) ?? {}
