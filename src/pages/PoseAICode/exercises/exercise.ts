import type { Body } from '../body'
import type { Rule, Verdict } from '../rules'

export interface Exercise {
  /** Its number in the city's catalogue of exercises. */
  project_id?: number
  /** Its name in the result, and on the screen unless that has another. */
  title: string
  label?: string
  /** Kilocalories for each count: a movement, or a second held. */
  dankcal: number
  /** The posture to begin from; without one, whoever is seen first has begun. */
  start?(body: Body): boolean
  rule: Rule

  /** The picture to step into, from static/AI. */
  outline: string
  /** The voice that names the exercise, from static/audio/new, and the ms until it is cut off by the count-in. */
  voice?: string
  voiceTime?: number
  /** The voice that asks for the posture, from static/audio. */
  prompt?: string
  /** The phone lies on its side, and with it everything on the screen. */
  onSide?: true
  /** Nothing but clock and count on the screen, both from the beginning. */
  bare?: true

  /** Draws what the camera sees of the body. */
  graphic?: true

  /** What makes the demonstration grow once nothing has counted for 3 s; "unseen" is a frame without a face. */
  growsOn?: (Verdict | 'unseen')[]
  /** Frames without a face are judged too. */
  faceless?: true
  /** Every frame out of posture is one towards the tip that the movement is wrong. */
  strict?: true
  /** The last counts of a goal have no voice. */
  quiet?: true
  /** The count that reaches the goal sounds like the others. */
  soundsLast?: true
  /** Says now and then that it is counting. */
  cheers?: true

  /** What the quit card asks, where it is not the usual. */
  quitTitle?: string
  /** Can stand in the fitness test, which is not left by accident. */
  testItem?: true
}
