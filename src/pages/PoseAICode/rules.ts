import type { Landmark } from '@/platform/pose'
import { hipAngle, trunkHeight, type Body } from './body'

/**
 * What a frame means to an exercise. `count`: one more. `arm`: the next movement can count. `held`: the posture holds,
 * but its second has been counted. `miss`: nothing.
 */
export type Verdict = 'count' | 'arm' | 'held' | 'miss'

export interface FrameTime {
  /** When the frame was taken, in ms. */
  now: number
  /** Seconds on the session's clock; undefined once a timed session has reached 0. */
  second?: number
}
type Judge = (body: Body, moment: FrameTime) => Verdict

/** Returns the function that judges a session's frames. `start` is the body in the posture that began the session. */
export type CountingRule = (start: Body) => Judge

interface Swing {
  counts(body: Body, start: Body): boolean
  /** Whether the body has moved back. Only then can the next movement count. */
  arms(body: Body, start: Body): boolean
  /** Whether even the first movement counts only after `arms` has returned true. Otherwise, it can count at once. */
  armFirst?: boolean
}

/**
 * A movement out, which counts, and back, which allows the next count. Between the limits of both nothing changes, so
 * that a trembling body counts only once.
 */
export const swing =
  ({ counts, arms, armFirst = false }: Swing): CountingRule =>
  start => {
    let armed = !armFirst
    return body => {
      if (armed ? !counts(body, start) : !arms(body, start)) return 'miss'
      armed = !armed
      return armed ? 'arm' : 'count'
    }
  }

interface Leap {
  /**
   * Whether the knees are bent to jump. If undefined, a landing is enough to begin the next jump: from the front, knees
   * that bend only a little look straight.
   */
  bends?(body: Body): boolean
  stretches(body: Body): boolean
}

/** The feet must rise by more than this, in pixels of a picture that is 1280 high. */
const MIN_JUMP_PX = 20

/** A jump out of bent knees. */
export const leap =
  ({ bends, stretches }: Leap): CountingRule =>
  () => {
    /** The right foot's lowest point since the knees were bent; undefined until then, so that a jump counts once. */
    let ground: number | undefined
    /** The right foot's highest point since the last jump. */
    let top = -Infinity
    return body => {
      const foot = body.right.ankle.y
      if (ground === undefined) {
        top = Math.min(top, foot)
        if (bends ? !bends(body) : foot - top <= MIN_JUMP_PX / 2) return 'miss'
        ground = foot
        return 'arm'
      }
      ground = Math.max(ground, foot)
      if (!stretches(body) || ground - foot <= MIN_JUMP_PX || !body.whole) return 'miss'
      ground = undefined
      top = foot
      return 'count'
    }
  }

/**
 * A posture that counts once in each second in which it is held. Second 0 of a clock that counts up is left out, unless
 * `atOnce` is set.
 */
export const hold =
  (holds: (body: Body) => boolean, { atOnce = false } = {}): CountingRule =>
  () => {
    let counted = atOnce ? undefined : 0
    return (body, { second }) => {
      if (!holds(body)) return 'miss'
      if (second === undefined || second === counted) return 'held'
      counted = second
      return 'count'
    }
  }

const PERIOD_MS = 100
/** The average is used for this many periods at most: on slow phones, some periods bring no frame. */
const MAX_AGE_PERIODS = 4

/** Returns a function that takes each frame's height and returns the average height of the last full tenth of a second. */
function averageHeight() {
  let period = 0
  let heights: number[] = []
  let average = NaN
  return (height: number, now: number) => {
    const current = Math.floor(now / PERIOD_MS)
    if (current !== period) {
      const isFresh = current - period <= MAX_AGE_PERIODS
      average = isFresh ? heights.reduce((sum, each) => sum + each, 0) / heights.length : NaN
      period = current
      heights = []
    }
    heights.push(height)
    return average
  }
}

/**
 * Counts a skip when the head has risen above its average height of the last tenth of a second and comes back to it.
 * The hips must have moved, and the body must be straight.
 */
export const rope: CountingRule = () => {
  const averageOf = averageHeight()
  let hip: Landmark | undefined
  let moved = false
  let up = false
  let size = NaN

  return (body, { now }) => {
    const { nose, right, whole, frame } = body
    const line = averageOf((nose.y + (frame[1].y + frame[4].y) / 2) / 2, now)
    const { x, y } = hip ?? right.hip
    const rise = Math.abs(right.hip.y - y)
    // Somebody who walks past moves more sideways than up.
    moved ||= rise > 3 && rise > Math.abs(right.hip.x - x)
    hip = right.hip
    if (!moved || hipAngle(right) <= 160) return 'miss'

    if (!up) {
      up = nose.y < line
      return up ? 'arm' : 'miss'
    }
    const isBack = nose.y >= line
    if (!isBack || !whole) return 'miss'
    up = moved = false
    // Somebody who walks towards the phone moves up and down, too, but looks larger after each step.
    const growth = trunkHeight(body) / size
    size = trunkHeight(body)
    return Math.abs(growth - 1) > 0.05 ? 'miss' : 'count'
  }
}
