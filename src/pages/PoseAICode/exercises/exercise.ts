import type { Body } from '../body'
import type { CountingRule, Verdict } from '../rules'

export interface Exercise {
  /** The exercise's number in the city's catalogue. */
  project_id?: number
  /** The exercise's name in the result. The screen shows it, too, unless there is a `label`. */
  title: string
  label?: string
  /** Kilocalories for each count: a movement, or a second held. */
  dankcal: number
  /** Whether the body is in the start posture. If undefined, the exercise begins as soon as a body is seen. */
  start?(body: Body): boolean
  rule: CountingRule

  /** Picture of the outline that the user steps into, in static/AI. */
  outline: string
  /** Recording that names the exercise, in static/audio/new. */
  voice?: string
  /** Time in ms until the countdown cuts off `voice`. */
  voiceTime?: number
  /** Recording that asks for the start posture, in static/audio. */
  prompt?: string
  /** The phone lies on its side, so the page is turned, too. */
  onSide?: true
  /** The page shows neither demonstration nor name, but has the count on the screen from the beginning. */
  bare?: true

  /** Draws the recognised joints and bones over the camera's picture. */
  graphic?: true

  /** Verdicts that enlarge the demonstration if nothing has counted for 3 s. "unseen": a frame without a face. */
  growsOn?: (Verdict | 'unseen')[]
  /** Frames without a face are judged too. */
  faceless?: true
  /**
   * Whether the tip that the movement is wrong also comes after many frames out of posture, not only without a face.
   */
  strict?: true
  /** No voice announces the last counts before the goal. */
  quiet?: true
  /** The count that reaches the goal sounds like the others. */
  soundsLast?: true
  /** A voice says now and then that the app is counting. */
  cheers?: true

  /** What `QuitCard` asks a user who wants to quit, if it isn't the usual question. */
  quitTitle?: string
  /** May be part of the fitness test. During a test, the user is always asked before leaving this exercise. */
  testItem?: true
}
