import { readRecord } from '@/platform/pages'

/** The exercise that a web page wants to be filmed. Fields that the app doesn't know are passed on. */
export interface Attempt {
  /** In minutes. */
  recording_time?: number | string
  active_id?: number | string
  /** Id of the exercise. The servers call it `project_id`. */
  id?: number | string
  title?: string
  /** Path of the video. */
  videoUrl?: string
}

export const readAttempt = (text?: string) => readRecord<Attempt>(text) ?? {}
