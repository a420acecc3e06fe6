import type { Landmark } from '@/platform/pose'
import { hipAngle, trunkHeight, type Body } from './body'

/**
 * What a frame means to an exercise: one more to count, the way to the next one is open, the posture holds
 * within a second that has been counted, or nothing of that.
 */
export type Verdict = 'count' | 'arm' | 'held' | 'miss'

export interface Moment {
  /** In ms. */
  now: number
  /** The second that the session's clock shows; none once a timed session has reached its end. */
  second?: number
}
type Judge = (body: Body, moment: Moment) => Verdict

/** Begins anew with each session, from the body as it was recognised. */
export type Rule = (start: Body) => Judge

interface Swing {
  counts(body: Body, start: Body): boolean
  /** The way back: without it, nothing counts again. */
  arms(body: Body, start: Body): boolean
  /** The first movement needs its way back before it. */
  armFirst?: boolean
}

/** A movement out and back. What lies between its two limits changes nothing, so that a trembling body counts once. */
export const swing =
  ({ counts, arms, armFirst = false }: Swing): Rule =>
  start => {
    let armed = !armFirst
    return body => {
      if (armed ? !counts(body, start) : !arms(body, start)) return 'miss'
      armed = !armed
      return armed ? 'arm' : 'count'
    }
  }

interface Leap {
  /** Without it, the last landing is enough: knees that bend a little look straight from the front. */
  bends?(body: Body): boolean
  stretches(body: Body): boolean
}

/** Who jumps leaves the ground by more than this. */
const JUMP = 20

/** A jump out of bent knees. */
export const leap =
  ({ bends, stretches }: Leap): Rule =>
  () => {
    /** Where the right foot stood, the lowest since the knees were bent: who lands jumps no second time. */
    let ground: number | undefined
    /** The highest that it was since the last jump. */
    let top = -Infinity
    return body => {
      const foot = body.right.ankle.y
      if (ground === undefined) {
        top = Math.min(top, foot)
        if (bends ? !bends(body) : foot - top <= JUMP / 2) return 'miss'
        ground = foot
        return 'arm'
      }
      ground = Math.max(ground, foot)
      if (!stretches(body) || ground - foot <= JUMP || !body.whole) return 'miss'
      ground = undefined
      top = foot
      return 'count'
    }
  }

/** A posture that counts once in every second of the clock; the second 0 of one that counts up only with `atOnce`. */
export const hold =
  (holds: (body: Body, start: Body) => boolean, { atOnce = false } = {}): Rule =>
  start => {
    let counted = atOnce ? undefined : 0
    return (body, { second }) => {
      if (!holds(body, start)) return 'miss'
      if (second === undefined || second === counted) return 'held'
      counted = second
      return 'count'
    }
  }

const PERIOD = 100
/** Slow phones see nothing in many a period; after so many, the line is out of date. */
const GAP = 4

/**
 * A skip: the head rises above where it was on average in the last tenth of a second and comes back to it,
 * while the hips move and the body stays straight.
 */
export const rope: Rule = () => {
  let period = 0
  let heights: number[] = []
  let line = NaN
  let hip: Landmark | undefined
  let moved = false
  let up = false
  let size = NaN

  return (body, { now }) => {
    const { nose, right, whole, frame } = body
    const current = Math.floor(now / PERIOD)
    if (current !== period) {
      line = current - period <= GAP ? heights.reduce((sum, height) => sum + height, 0) / heights.length : NaN
      period = current
      heights = []
    }
    heights.push((nose.y + (frame[1].y + frame[4].y) / 2) / 2)
    const [aside, rise] = [right.hip.x - (hip?.x ?? NaN), right.hip.y - (hip?.y ?? NaN)].map(Math.abs)
    // Who walks past moves too, but on more than up.
    moved ||= rise > 3 && rise > aside
    hip = right.hip

    if (!moved || hipAngle(right) <= 160) return 'miss'
    if (up && nose.y >= line && whole) {
      up = moved = false
      const growth = trunkHeight(body) / size
      size = trunkHeight(body)
      // Who walks to the phone goes up and down too, but is larger after each step.
      return Math.abs(growth - 1) > 0.05 ? 'miss' : 'count'
    }
    if (up || !(nose.y < line)) return 'miss'
    up = true
    return 'arm'
  }
}
